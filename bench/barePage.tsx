// What `bare.ts` measures: a list of 300 memo cards and a cart of 100 lines that do nothing but show.
import { configureStore } from "@reduxjs/toolkit";
import { FlashList } from "@shopify/flash-list";
import { registerRootComponent } from "expo";
import { memo } from "react";
import { Pressable, StyleSheet, Text, View } from "react-native";
import { Provider, useSelector } from "react-redux";

/**
 * Names count down, so "Order 300" is the first row and "Order 1" the last. The list is newest
 * first, and its length plus one is the next free number.
 */
const names = (name: string, count: number) => Array.from({ length: count }, (_, index) => `${name} ${count - index}`);
const start = { orders: names("Order", 300), lines: names("Product", 100) };
type State = typeof start;

/**
 * A press puts one row on top, numbered one above the length: the first "order" on 300 rows adds
 * "Order 301", the very text that `bare.ts` waits for in round 0. The list that isn't meant keeps
 * its array, so its selector reports no change and it isn't drawn again.
 */
const store = configureStore({
  reducer: ({ orders, lines }: State = start, { type }: { type: string }): State => ({
    orders: type === "order" ? [`Order ${orders.length + 1}`, ...orders] : orders,
    lines: type === "sell" ? [`Product ${lines.length + 1}`, ...lines] : lines,
  }),
});

/**
 * The only prop is a string, so memo compares it by value, and a card that keeps its name isn't
 * rendered again when a row is added above it.
 */
const Order = memo(({ name }: { name: string }) => (
  <View style={styles.card}>
    <Text style={styles.title}>{name}</Text>
    <Text>Cashier: Emma</Text>
    <Text>10:45 AM</Text>
    <Text style={styles.title}>Latte</Text>
    <Text>Oat milk</Text>
    <Button name="Start" />
  </View>
));

const Line = memo(({ name }: { name: string }) => (
  <Pressable style={styles.card}>
    <View style={styles.row}>
      <Text style={styles.title}>{name}</Text>
      <Text style={styles.title}>$4.50</Text>
    </View>
    <Text>Oat milk</Text>
  </Pressable>
));

const Button = ({ name, onPress }: { name: string; onPress?: () => void }) => (
  <Pressable role="button" onPress={onPress} style={styles.button}>
    <Text>{name}</Text>
  </Pressable>
);

/** The new row comes first, and stays in view. */
const atTop = { keyExtractor: String, maintainVisibleContentPosition: { disabled: true } };

type Row = { item: string };
/**
 * Both render functions stand outside the components, so the lists get the same function at each
 * render and not a new prop.
 */
const renderOrder = ({ item }: Row) => <Order name={item} />;
const renderLine = ({ item }: Row) => <Line name={item} />;

const Orders = () => (
  <FlashList {...atTop} data={useSelector(({ orders }: State) => orders)} renderItem={renderOrder} />
);
const Cart = () => <FlashList {...atTop} data={useSelector(({ lines }: State) => lines)} renderItem={renderLine} />;

// Both lists are mounted and share the store during either measurement. `bare.ts` finds the two
// buttons by their names "Order" and "Sell", so these must stay as they are.
registerRootComponent(() => (
  <Provider store={store}>
    <View style={styles.column}>
      <Button name="Order" onPress={() => store.dispatch({ type: "order" })} />
      <Orders />
    </View>
    <View style={styles.column}>
      <Button name="Sell" onPress={() => store.dispatch({ type: "sell" })} />
      <Cart />
    </View>
  </Provider>
));

const styles = StyleSheet.create({
  column: { flex: 1 },
  card: { padding: 12, borderBottomWidth: 1, borderColor: "#ccc" },
  row: { flexDirection: "row", justifyContent: "space-between" },
  title: { fontSize: 20, fontWeight: "700" },
  button: { padding: 12, backgroundColor: "#ddd" },
});
