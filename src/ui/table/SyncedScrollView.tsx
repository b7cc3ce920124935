import { Component, createRef } from "react";
import { ScrollView, type ScrollViewProps } from "react-native";

/** Sideways scrollers that move together: whichever the user touched last leads. */
export interface SyncedScrollGroup {
  leader?: SyncedScrollView;
  members: Set<SyncedScrollView>;
}

interface Props extends ScrollViewProps {
  group: SyncedScrollGroup;
}

/** Scrolls sideways in step with the others of its group, without a redraw. */
export class SyncedScrollView extends Component<Props> {
  private readonly view = createRef<ScrollView>();
  private viewport = 0;
  private content = 0;

  override componentDidMount() {
    this.props.group.members.add(this);
  }

  override componentWillUnmount() {
    this.props.group.members.delete(this);
  }

  private get range() {
    return this.content - this.viewport;
  }

  private readonly lead = () => {
    this.props.group.leader = this;
  };

  private scrollOthers(offset: number) {
    const { leader, members } = this.props.group;
    if (leader !== this || this.range <= 0) return;
    for (const other of members) if (other !== this) other.follow(offset / this.range);
  }

  private follow(fraction: number) {
    if (this.range > 0) this.view.current?.scrollTo({ x: fraction * this.range, animated: false });
  }

  override render() {
    const { group, ...props } = this.props;
    const lead = { onTouchStart: this.lead, onFocus: this.lead, onWheel: this.lead }; // the wheel exists in browsers only
    return (
      <ScrollView
        showsHorizontalScrollIndicator={false}
        {...props}
        {...lead}
        ref={this.view}
        horizontal
        bounces={false}
        overScrollMode="never"
        contentContainerStyle={filling}
        scrollEventThrottle={16}
        onLayout={({ nativeEvent }) => {
          this.viewport = nativeEvent.layout.width;
        }}
        onContentSizeChange={(width) => {
          this.content = width;
        }}
        onScroll={({ nativeEvent }) => this.scrollOthers(nativeEvent.contentOffset.x)}
      />
    );
  }
}

const filling = { flexGrow: 1 };
