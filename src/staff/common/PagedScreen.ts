import { Component } from "react";
import { hasId } from "@/store/changeList";

interface Navigating {
  navigation: { addListener(event: "focus" | "blur", listener: () => void): () => void };
}

/** A screen whose list is emptied and loaded anew whenever it comes into view. The card that it shows outlasts that. */
export abstract class PagedScreen<
  Row extends { ID: number },
  Props extends Navigating,
  State = object,
> extends Component<Props, State> {
  /** Counts the returns to the screen: a card reads its record again with each. */
  protected visit = 0;
  private hasLeft = false;
  private shown?: Row;
  private stops: (() => void)[] = [];

  override componentDidMount() {
    const { navigation } = this.props;
    this.stops = [
      navigation.addListener("blur", () => {
        this.hasLeft = true;
        this.onLeave();
      }),
      navigation.addListener("focus", () => {
        if (this.hasLeft) this.visit++;
        this.forceUpdate();
      }),
    ];
  }

  override componentWillUnmount() {
    for (const stop of this.stops) stop();
  }

  protected onLeave(): void {}

  /** The chosen record, also while its page hasn't come again. */
  protected findShown({ data, selected }: { data: Row[]; selected: unknown }): Row | undefined {
    this.shown = data.find(hasId(selected)) ?? (this.shown?.ID === selected ? this.shown : undefined);
    return this.shown;
  }
}
