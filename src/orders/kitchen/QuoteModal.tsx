import { Component, createRef } from "react";
import { StyleSheet, View } from "react-native";
import { number, object } from "yup";
import { request } from "@/backoffice/request";
import { locationSetting } from "@/records/settings";
import { getStore } from "@/running";
import { type Connected, setupReduxConnection } from "@/store/setupReduxConnection";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { NOT_REACHED, Submission } from "@/ui/dialogs/Submission";
import { TabModal } from "@/ui/dialogs/TabModal";
import { ModalText } from "@/ui/fields/ModalText";
import { OwnChanges } from "@/ui/fields/OwnChanges";
import { TaveForm } from "@/ui/fields/TaveForm";
import { SPACE } from "@/ui/sizes";

interface Quotes {
  order: string;
  delivery: string;
}

/** Both, always: the other settings have a path of their own. */
const sendQuotes = (SETTINGS: Record<"ORDER_ESTIMATE" | "DELIVERY_ESTIMATE", number>) =>
  request("partner/settings/v2", "PATCH", { SETTINGS });

const estimate = (name: string) =>
  number().typeError("Estimate has to be a number").required(`${name} estimate is required`);
const schema = object({ order: estimate("Order"), delivery: estimate("Delivery") });

/** Changes how long customers are told to wait. */
class QuoteModal extends Component<Connected<"shop">> {
  private readonly modal = createRef<TabModal>();
  private readonly saving = new Submission(this);

  private changes!: OwnChanges<Quotes>;

  open = () => {
    this.saving.abandon();
    this.changes = new OwnChanges(this.stored);
    this.modal.current?.open();
  };

  private get stored(): Quotes {
    const { settings } = getStore()!.getState().shop; // the props follow later
    return {
      order: locationSetting(settings, "ORDER_ESTIMATE"),
      delivery: locationSetting(settings, "DELIVERY_ESTIMATE"),
    };
  }

  private readonly submit = (entered: Quotes) =>
    this.saving.run({
      send: async () => {
        const { untilCaughtUp, saveSettingBy } = this.props.actions;
        await untilCaughtUp();
        const { order, delivery } = this.changes.layOver(this.stored, entered);
        const quotes = { ORDER_ESTIMATE: Math.trunc(Number(order)), DELIVERY_ESTIMATE: Math.trunc(Number(delivery)) };
        await saveSettingBy(() => sendQuotes(quotes), quotes);
      },
      done: () => this.modal.current?.close(),
      failed: ["Quote Times Not Saved", NOT_REACHED],
    });

  override render() {
    return (
      <TabModal ref={this.modal} height={400} tabs={[{ label: "Quote Times", value: 0 }]}>
        <TaveForm values={this.stored} schema={schema} onSubmit={this.submit}>
          {({ options, handleSubmit }) => (
            <View style={styles.form}>
              <View style={styles.fields}>
                <ModalText flex label="Pickup Estimate" name="order" options={options} {...field} />
                <ModalText flex label="Delivery Estimate" name="delivery" options={options} {...field} />
              </View>
              <TaveButton loading={this.saving.isBusy} onPress={handleSubmit} containerStyle={styles.button}>
                Submit
              </TaveButton>
            </View>
          )}
        </TaveForm>
      </TabModal>
    );
  }
}

const field = { keyboardType: "number-pad", placeholder: "Minutes" } as const;

const styles = StyleSheet.create({
  form: { paddingHorizontal: SPACE.XL, gap: SPACE.XXL },
  fields: { flexDirection: "row", gap: SPACE.L },
  button: { alignSelf: "center", minWidth: 220 },
});

export default setupReduxConnection(["shop"])(QuoteModal);
