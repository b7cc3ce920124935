import { Component, createRef } from "react";
import { type GestureResponderEvent, Image, StyleSheet, View } from "react-native";
import { BLACK, COLORS, WHITE } from "@/ui/colors";
import { Sheet } from "@/ui/dialogs/Sheet";
import { Spinner } from "@/ui/layout/Spinner";
import { SPACE } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { TaveText } from "@/ui/text/TaveText";

interface State {
  uri: string;
  isLoading: boolean;
  hasFailed: boolean;
  scale: number;
  x: number;
  y: number;
}

const MOST_ZOOM = 6;
const ZOOM_STEP = 1.5;
/** A swipe down that is so long closes it. */
const SWIPE = 120;

/** A picture over the whole screen. Two fingers, a mouse's wheel or its buttons zoom; one finger moves it. */
export class PictureViewer extends Component<object, State> {
  private readonly sheet = createRef<Sheet>();
  private room = { width: 0, height: 0 };
  private last = { count: 0, x: 0, y: 0, spread: 0 };

  override state: State = { uri: "", isLoading: false, hasFailed: false, scale: 1, x: 0, y: 0 };

  open = (uri: string) => {
    this.setState({ uri, hasFailed: false, scale: 1, x: 0, y: 0 });
    this.sheet.current?.open();
  };

  close = () => this.sheet.current?.close();

  /** Never so far that an edge of the screen is left empty; only a picture that isn't zoomed can be pulled down. */
  private change(zoom: number, right = 0, down = 0) {
    this.setState((was) => {
      const scale = Math.min(Math.max(was.scale * zoom, 1), MOST_ZOOM);
      const within = (place: number, side: number) => {
        const reach = (side * (scale - 1)) / 2;
        return Math.min(Math.max(place * (scale / was.scale), -reach), reach);
      };
      const isPulled = zoom === 1 && scale === 1;
      const y = isPulled ? Math.max(was.y + down, 0) : within(was.y + down, this.room.height);
      return { scale, x: within(was.x + right, this.room.width), y };
    });
  }

  private readonly follow = ({ nativeEvent }: GestureResponderEvent) => {
    const [one = nativeEvent, other = one] = nativeEvent.touches;
    const was = this.last;
    const now = {
      count: nativeEvent.touches.length,
      x: (one.pageX + other.pageX) / 2,
      y: (one.pageY + other.pageY) / 2,
      spread: Math.hypot(one.pageX - other.pageX, one.pageY - other.pageY),
    };
    this.last = now;
    if (now.count === was.count) this.change(was.spread ? now.spread / was.spread : 1, now.x - was.x, now.y - was.y);
  };

  private readonly letGo = () => {
    const { scale, y } = this.state;
    this.last = { ...this.last, count: 0 };
    if (scale > 1) return;
    if (y > SWIPE) this.close();
    else this.setState({ y: 0 });
  };

  private readonly wheel = { onWheel: ({ deltaY }: { deltaY: number }) => this.change(Math.exp(-deltaY / 400)) };

  override render() {
    const { uri, isLoading, hasFailed, scale, x, y } = this.state;
    const button = (name: string, label: string, onTouch: () => void) => (
      <Icon name={name} label={label} size={20} color={WHITE} style={styles.button} onTouch={onTouch} />
    );
    return (
      <Sheet ref={this.sheet} inset={{ top: 0, right: 0, bottom: 0, left: 0 }} label="Picture" style={styles.sheet}>
        <View
          {...this.wheel}
          style={styles.room}
          onLayout={({ nativeEvent }) => {
            this.room = nativeEvent.layout;
          }}
          onStartShouldSetResponder={() => true}
          onResponderGrant={this.follow}
          onResponderMove={this.follow}
          onResponderRelease={this.letGo}
          onResponderTerminate={this.letGo}
        >
          {hasFailed ? (
            <TaveText style={styles.problem}>The picture could not be loaded.</TaveText>
          ) : (
            <View
              pointerEvents="none"
              style={[styles.room, { transform: [{ translateX: x }, { translateY: y }, { scale }] }]}
            >
              <Image
                source={{ uri }}
                resizeMode="contain"
                style={styles.room}
                onLoadStart={() => this.setState({ isLoading: true })}
                onLoad={() => this.setState({ isLoading: false })}
                onError={() => this.setState({ hasFailed: true })}
              />
              {isLoading && (
                <View style={[StyleSheet.absoluteFill, styles.spinner]}>
                  <Spinner size={64} color={WHITE} />
                </View>
              )}
            </View>
          )}
        </View>
        <View style={styles.bar} pointerEvents="box-none">
          {button("arrow-left", "Back", this.close)}
          <View style={styles.zoom}>
            {button("search-minus", "Zoom out", () => this.change(1 / ZOOM_STEP))}
            {button("search-plus", "Zoom in", () => this.change(ZOOM_STEP))}
          </View>
        </View>
      </Sheet>
    );
  }
}

const styles = StyleSheet.create({
  sheet: { borderRadius: 0, backgroundColor: BLACK },
  room: { flex: 1, justifyContent: "center" },
  spinner: { alignItems: "center", justifyContent: "center" },
  problem: { color: WHITE, textAlign: "center" },
  bar: {
    position: "absolute",
    top: SPACE.XXL,
    left: SPACE.XL,
    right: SPACE.XL,
    flexDirection: "row",
    justifyContent: "space-between",
  },
  zoom: { flexDirection: "row", gap: SPACE.M },
  button: { width: 52, height: 52, borderRadius: 26, backgroundColor: COLORS.KDS_DARK_GRAY },
});
