import { Component, createRef, type ReactNode } from "react";
import { ScrollView, type ScrollViewProps } from "react-native";

/** Sideways scrollers that move together: whichever the user touched last leads. */
export interface SyncedScrollGroup {
  leader?: SyncedScrollView;
  members: Set<SyncedScrollView>;
}

interface Props extends ScrollViewProps {
  group: SyncedScrollGroup;
  /** Lies over its right edge while there is more beyond that. */
  more?: ReactNode;
}

/** Scrolls sideways in step with the others of its group, without a redraw of what it holds. */
export class SyncedScrollView extends Component<Props, { hasMore: boolean }> {
  private readonly view = createRef<ScrollView>();
  private viewport = 0;
  private content = 0;
  private offset = 0;

  override state = { hasMore: false };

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

  private lookBeyond() {
    if (!this.props.more) return;
    const hasMore = this.viewport > 0 && this.range - this.offset > MARGIN;
    this.setState((was) => (was.hasMore === hasMore ? null : { hasMore }));
  }

  override render() {
    const { group, more, ...props } = this.props;
    // The last two are for a browser's mouse: its wheel, and the scroll bar that it drags.
    const lead = { onTouchStart: this.lead, onFocus: this.lead, onWheel: this.lead, onPointerDown: this.lead };
    return (
      <>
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
            this.lookBeyond();
          }}
          onContentSizeChange={(width) => {
            this.content = width;
            this.lookBeyond();
          }}
          onScroll={({ nativeEvent }) => {
            this.offset = nativeEvent.contentOffset.x;
            this.scrollOthers(this.offset);
            this.lookBeyond();
          }}
        />
        {this.state.hasMore ? more : null}
      </>
    );
  }
}

/** So much of a last column is only its padding. */
const MARGIN = 12;

const filling = { flexGrow: 1 };
