import { ScrollView, StyleSheet, View } from "react-native";
import { logBreadcrumb } from "@/backoffice/log";
import { TaveroButton } from "@/ui/buttons/TaveroButton";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { CheckoutStep, HALF_WIDTH, STEP_WIDTH } from "../CheckoutStep";
import { ListNote } from "../listParts";

/** Asks what kind of payment was taken outside the app. */
export class OtherStep extends CheckoutStep {
  private selectOtherType({ ID }: { ID: number }) {
    const { actions } = this.props;
    actions.updateSourceContent(ID);
    actions.updateCheckoutStep("TIP");
  }

  override goBack() {
    logBreadcrumb("GO_BACK_OTHER");
    this.giveUpTender();
  }

  override renderBody() {
    const types = this.props.menu.otherPayments ?? [];
    return (
      <View style={styles.body}>
        <TaveText style={styles.heading}>Other Payment Methods</TaveText>
        {types.length === 0 && <ListNote>This location has no other payment methods.</ListNote>}
        <ScrollView style={styles.list} contentContainerStyle={styles.types}>
          {types.map((type) => (
            <TaveroButton key={type.ID} onPress={() => this.selectOtherType(type)} containerStyle={styles.type}>
              {type.NAME}
            </TaveroButton>
          ))}
        </ScrollView>
      </View>
    );
  }
}

const styles = StyleSheet.create({
  body: STEP_WIDTH,
  heading: { fontSize: 30, fontWeight: "500", marginBottom: SPACE.XL },
  list: { maxHeight: 360 },
  types: { flexDirection: "row", flexWrap: "wrap", justifyContent: "space-between" },
  type: { width: HALF_WIDTH, height: "auto", minHeight: 80, paddingHorizontal: SPACE.M },
});
