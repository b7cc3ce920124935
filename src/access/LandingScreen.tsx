/*
 * Shows a row of slides to swipe through, with dots below it and a button that leads on to the
 * phone number page. The measured size of the carousel and the slide in view are its state: layout
 * sets the size, which every slide then takes on, and scrolling sets the index, which marks a dot.
 * Control runs one way: a tap on a dot only scrolls, and the index follows from the scroll events.
 */
import type { NativeStackScreenProps } from "@react-navigation/native-stack";
import { Component, createRef } from "react";
import { Image, Pressable, ScrollView, StyleSheet, View } from "react-native";
import { SafeAreaView } from "react-native-safe-area-context";
import { getMode, VERSION } from "@/backoffice/config";
import type { EntryRoutes } from "@/records/routes";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { COLORS, WHITE } from "@/ui/colors";
import { MarlText } from "@/ui/text/MarlText";
import { TaveText } from "@/ui/text/TaveText";
import { Logo } from "./Logo";

/**
 * Each title is also the React key of its slide and its dot, and the dot's spoken label, so no two
 * may be the same. The paths stay literal because the bundler resolves them at build time.
 */
const slides = [
  { title: "Accept any payment with Tavero Point of Sale", picture: require("../../assets/images/landing/pos.png") },
  {
    title: "View all tickets and prepare orders in one place",
    picture: require("../../assets/images/landing/ticket.png"),
  },
  { title: "The only software needed to run your restaurant", picture: require("../../assets/images/landing/all.png") },
];

interface State {
  /** The slide in view. */
  index: number;
  /** A slide fills the carousel. */
  size: { width: number; height: number };
}

/** The first page of a new tablet. */
export class LandingScreen extends Component<NativeStackScreenProps<EntryRoutes, "Landing">, State> {
  /**
   * The size is zero until the first layout has measured the carousel, so the slides take up no
   * room before then.
   */
  override state: State = { index: 0, size: { width: 0, height: 0 } };
  private readonly carousel = createRef<ScrollView>();

  /**
   * Slides lie side by side, each as wide as the carousel: at a width of 800, index 2 scrolls to x
   * = 1600. The index in the state isn't set here, as onScroll does that on the way.
   */
  private showSlide(index: number) {
    this.carousel.current?.scrollTo({ x: index * this.state.size.width });
  }

  /**
   * The index is the offset in widths, rounded, so the dot changes halfway: at a width of 800, an
   * offset of 300 gives 0 and one of 500 gives 1. When the width changes from 800 to 1200, slide 1
   * has to move from x = 800 to x = 1200, which the scroll after the content's resize does.
   */
  override render() {
    const { index, size } = this.state;
    return (
      <SafeAreaView style={styles.page}>
        <Logo />
        <ScrollView
          ref={this.carousel}
          style={styles.carousel}
          horizontal
          pagingEnabled
          showsHorizontalScrollIndicator={false}
          onLayout={({ nativeEvent }) => this.setState({ size: nativeEvent.layout })}
          onContentSizeChange={() => this.showSlide(index)} // a turned tablet would rest between two
          scrollEventThrottle={16}
          onScroll={({ nativeEvent }) => this.setState({ index: Math.round(nativeEvent.contentOffset.x / size.width) })}
        >
          {slides.map(({ title, picture }) => (
            <View key={title} style={[styles.slide, { width: size.width, height: size.height }]}>
              <Image source={picture} style={styles.picture} resizeMode="contain" accessibilityIgnoresInvertColors />
              <TaveText style={styles.title}>{title}</TaveText>
            </View>
          ))}
        </ScrollView>
        <View style={styles.dots}>
          {slides.map(({ title }, position) => (
            <Pressable
              key={title}
              style={styles.dotTouch}
              accessibilityRole="button"
              accessibilityLabel={title}
              accessibilityState={{ selected: position === index }}
              onPress={() => this.showSlide(position)}
            >
              <View style={[styles.dot, position === index && styles.activeDot]} />
            </Pressable>
          ))}
        </View>
        <TaveButton containerStyle={styles.login} onPress={() => this.props.navigation.navigate("Phone")}>
          Login
        </TaveButton>
        <MarlText dm style={styles.version}>
          {`v${VERSION}${getMode() === "PRODUCTION" ? "" : ` - ${getMode()}`}`}
        </MarlText>
      </SafeAreaView>
    );
  }
}

/**
 * Each dot sits centred in a 44 point touch area, so it is easy to hit, and the active one can
 * grow from 8 to 12 without moving its neighbours.
 */
const styles = StyleSheet.create({
  // The logo stands where it does on the pages that follow.
  page: { flex: 1, alignItems: "center", paddingTop: 17, paddingBottom: 24, backgroundColor: WHITE },
  carousel: { flex: 1, alignSelf: "stretch", marginTop: 16 },
  slide: { alignItems: "center", paddingHorizontal: 24 },
  picture: { flex: 1, width: "100%", maxWidth: 760 },
  title: { marginTop: 16, fontSize: 28, textAlign: "center" },
  dots: { flexDirection: "row", marginTop: 8 },
  dotTouch: { width: 44, height: 44, alignItems: "center", justifyContent: "center" },
  dot: { width: 8, height: 8, borderRadius: 4, backgroundColor: COLORS.TEXT_DARK_GRAY, opacity: 0.4 },
  activeDot: { width: 12, height: 12, borderRadius: 6, backgroundColor: COLORS.ACCENT, opacity: 1 },
  login: { width: 320, marginTop: 8 },
  version: { marginTop: 16, fontSize: 14, color: COLORS.TEXT_DARK_GRAY },
});
