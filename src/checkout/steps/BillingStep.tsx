import { createRef } from "react";
import { FlatList, StyleSheet, View } from "react-native";
import { fetchAccounts } from "@/backoffice/billing";
import { logBreadcrumb } from "@/backoffice/log";
import type { BillingAccount } from "@/records/customers";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS } from "@/ui/colors";
import { ModalTextInput } from "@/ui/fields/ModalTextInput";
import { Loading, NotLoaded } from "@/ui/lists/Loading";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { toDollars } from "@/values/money";
import { sumOf } from "@/values/sum";
import { CheckoutStep, STEP_WIDTH } from "../CheckoutStep";
import { ListNote, listStyles } from "../listParts";

/** Puts the whole sale on a house account. */
export class BillingStep extends CheckoutStep<{ search: string }> {
  private readonly list = createRef<FlatList<BillingAccount>>();
  private readonly accounts = new Loading(this, fetchAccounts);
  override state = { search: "" };

  override componentDidMount() {
    if (!this.props.actions.askForTipFirst("BILLING")) this.accounts.load();
  }

  private readonly search = (search: string) => {
    this.setState({ search });
    this.list.current?.scrollToOffset({ offset: 0, animated: true });
  };

  private selectBill({ ID }: BillingAccount) {
    const { actions } = this.props;
    actions.updateSourceContent(ID);
    actions.processSource();
  }

  override goBack() {
    logBreadcrumb("GO_BACK_BILLING");
    this.giveUpTender();
  }

  override renderBody() {
    const { search } = this.state;
    const shown = (this.accounts.value ?? []).filter(({ PIN }) => String(PIN ?? "").startsWith(search));
    return (
      <View style={styles.body}>
        <ModalTextInput
          simple
          label="Billing Accounts"
          labelStyle={styles.heading}
          placeholder="Search by account PIN"
          keyboardType="number-pad"
          value={search}
          onChangeText={this.search}
          textInputStyle={styles.field}
        />
        <FlatList
          ref={this.list}
          data={shown}
          keyExtractor={({ ID }) => String(ID)}
          keyboardShouldPersistTaps="always"
          renderItem={({ item }) => <AccountRow account={item} onPress={() => this.selectBill(item)} />}
          ListEmptyComponent={this.renderEmpty()}
          style={styles.list}
        />
      </View>
    );
  }

  private renderEmpty() {
    if (!this.accounts.value) return <NotLoaded loading={this.accounts} what="The accounts" />;
    return <ListNote>No Accounts Found</ListNote>;
  }
}

function AccountRow({ account, onPress }: { account: BillingAccount; onPress: () => void }) {
  const total = sumOf(account.TICKETS ?? [], ({ PAYMENT_INTENT }) => PAYMENT_INTENT?.TOTAL);
  return (
    <Touchable onPress={onPress} style={styles.row}>
      <View style={styles.names}>
        <TaveText numberOfLines={1} style={styles.text}>
          {account.NAME}
        </TaveText>
        <TaveText style={styles.pin}>{account.PIN}</TaveText>
      </View>
      <TaveText style={styles.text}>{toDollars(total, true)}</TaveText>
    </Touchable>
  );
}

const styles = StyleSheet.create({
  // At the top, where the keyboard leaves it in view, and where it stays while the list grows and shrinks.
  body: { flex: 1, ...STEP_WIDTH },
  heading: { fontSize: 30 },
  field: { paddingVertical: SPACE.L, borderBottomWidth: 4, borderRadius: 0, borderColor: COLORS.ACCENT },
  list: { ...listStyles.frame, flexGrow: 0, maxHeight: 300 },
  row: { ...listStyles.row, minHeight: 66 },
  names: { flex: 1 },
  text: { fontSize: 18, fontWeight: "500" },
  pin: { fontSize: 14, fontWeight: "400", color: COLORS.TEXT_DARK_GRAY },
});
