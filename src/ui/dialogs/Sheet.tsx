import { Component, type ReactNode } from "react";
import { Keyboard, type StyleProp, type ViewStyle } from "react-native";
import { keepFocus } from "@/platform/focus";
import { confirmAlert } from "@/store/confirmAlert";
import { ignore } from "@/values/ignore";
import { hasLayer, isLockOpen, letThrough, openSheets, putOnTop, takeAway } from "./openSheets";
import { SheetContent, SheetPanel, SLIDE_MS } from "./SheetPanel";

export interface SheetProps {
  /** "bottom" fills the room that `inset` leaves, unless it has a height; "center" is as high as its content. */
  anchor?: "bottom" | "center";
  width?: number;
  height?: number;
  /** Free room between the window's edges and the sheet; at the sides less of it in a narrow window. */
  inset?: { top?: number; right?: number; bottom?: number; left?: number };
  /** 0 shows the screen behind as it is; a tap on it closes the sheet all the same. */
  backdropOpacity?: number;
  /** Slides in and out; otherwise it is there at once. */
  animated?: boolean;
  backdropPressToClose?: boolean;
  /** A tap on the backdrop that doesn't close it. */
  onBackdropPress?: () => void;
  /** The back button, Escape and a swipe down from the upper edge leave it open, too: for a lock. */
  isLocked?: boolean;
  /** No other sheet opens above it. */
  staysOnTop?: boolean;
  /** Only tells something. It lies above what else opens, and stays until it is read: whoever comes next may, too. */
  isMessage?: boolean;
  /** Comes once the sheet is gone, whatever closed it, and never from within `close()`. */
  onClosed?: () => void;
  /** What it is called, for screen readers. */
  label?: string;
  style?: StyleProp<ViewStyle>;
  /** A function is called only while the sheet is open. */
  children?: ReactNode | (() => ReactNode);
}

/** So soon after it has opened, a message isn't closed by a tap beside it. */
const UNREAD_MS = 350;

const UNSAVED: [string, string] = ["Close Without Saving?", "What you have entered here will be lost."];
const SENDING: [string, string] = ["Close While Sending?", "What you have entered here has been sent already."];

let count = 0;

/** What every dialog is drawn on: a panel above the whole app. Closed it draws nothing, and its content is gone. */
export class Sheet extends Component<SheetProps> {
  readonly id = ++count;
  isClosing = false;
  /** Set by its `Inputs`: what was entered is on its way, and isn't lost with the sheet. */
  isSending = false;
  /** Set by the layer while it draws this sheet. */
  redraw = ignore;
  private timer: ReturnType<typeof setTimeout> | undefined;
  private openedAt = 0;
  /** How many things in it would be lost with it. */
  private unsaved = 0;

  open = () => {
    // Reopened before the notice of its last closing: that one belongs to an answer already given.
    clearTimeout(this.timer);
    if (!this.isOpen()) {
      keepFocus();
      // On a tablet a field behind would keep the keyboard, and get what is typed for this sheet.
      if (!isLockOpen()) Keyboard.dismiss();
    }
    this.isClosing = false;
    this.openedAt = Date.now();
    putOnTop(this);
    this.forceUpdate();
  };

  close = () => {
    if (!this.isOpen()) return;
    const { animated = true } = this.props;
    this.isClosing = true;
    if (animated) letThrough();
    else takeAway(this);
    this.timer = setTimeout(this.finish, animated ? SLIDE_MS : 0);
    this.forceUpdate();
  };

  isOpen = () => !this.isClosing && openSheets().includes(this);

  /** The back button or Escape. */
  goBack = () => {
    if (!this.props.isLocked) this.close();
  };

  /**
   * A message may come by itself, under a finger that meant the screen below: nobody has read it yet. Nor does such a tap
   * throw away what was entered.
   */
  pressBackdrop = () => {
    const { backdropPressToClose = true, isLocked, isMessage, onBackdropPress } = this.props;
    if (!backdropPressToClose || isLocked) onBackdropPress?.();
    else if (isMessage && Math.abs(Date.now() - this.openedAt) <= UNREAD_MS) return;
    else if (this.unsaved === 0) this.close();
    else confirmAlert(...(this.isSending ? SENDING : UNSAVED)).then(this.close, ignore);
  };

  /** For `Unsaved`. Returns the end of it. */
  holdUnsaved = () => {
    this.unsaved++;
    return () => void this.unsaved--;
  };

  private finish = () => {
    takeAway(this);
    this.forceUpdate();
    this.props.onClosed?.();
  };

  override componentDidUpdate() {
    this.redraw();
  }

  override componentWillUnmount() {
    clearTimeout(this.timer);
    takeAway(this);
  }

  override render() {
    if (hasLayer() || !openSheets().includes(this)) return null;
    return (
      <SheetPanel sheet={this}>
        <SheetContent sheet={this} />
      </SheetPanel>
    );
  }
}
