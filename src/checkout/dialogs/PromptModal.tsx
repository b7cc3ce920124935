import { Component, createRef } from "react";
import { StyleSheet, View } from "react-native";
import type { Prompt } from "@/records/menu";
import { type Connected, setupReduxConnection } from "@/store/setupReduxConnection";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { TabModal } from "@/ui/dialogs/TabModal";
import { focusSoon } from "@/ui/fields/focusSoon";
import { ModalTextInput } from "@/ui/fields/ModalTextInput";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";

interface State {
  prompt: Prompt["PROMPT"] | null;
  question: string;
  answer: string;
}

/** Asks one of the location's questions about an order. The answer goes with the ticket. */
class PromptModal extends Component<Connected<"ticket">, State> {
  private readonly modal = createRef<TabModal>();
  private readonly field = createRef<ModalTextInput>();
  override state: State = { prompt: null, question: "", answer: "" };

  open = (prompt: Prompt["PROMPT"], [option]: Prompt["PROMPT_OPTIONS"]) => {
    if (!option) return;
    const given = this.props.ticket.promptResponses.find(({ PROMPT_ID }) => PROMPT_ID === prompt.ID);
    this.setState({ prompt, question: option.OPTION_TEXT, answer: given?.RESPONSE ?? "" });
    this.modal.current?.open();
    focusSoon(this.field, 250);
  };

  private readonly submitPrompt = () => {
    const { prompt, answer } = this.state;
    const { ticket, actions } = this.props;
    if (!prompt) return;
    const responses = ticket.promptResponses.filter(({ PROMPT_ID }) => PROMPT_ID !== prompt.ID);
    if (answer !== "") responses.push({ PROMPT_ID: prompt.ID, RESPONSE: answer });
    actions.updateTicketPromptResponses(responses);
    this.modal.current?.close();
  };

  override render() {
    const { prompt, question, answer } = this.state;
    const label = prompt?.FULL_NAME ?? "";
    return (
      <TabModal ref={this.modal} height="auto" tabs={[{ label, value: 0 }]}>
        {() => (
          <View style={styles.body}>
            {prompt?.TYPE === "TEXT" && (
              <>
                <TaveText style={styles.question}>{question}</TaveText>
                <ModalTextInput
                  ref={this.field}
                  label={label}
                  hideHeader
                  placeholder={label}
                  value={answer}
                  onChangeText={(text) => this.setState({ answer: text })}
                  onSubmitEditing={this.submitPrompt}
                />
              </>
            )}
            <TaveButton onPress={this.submitPrompt} containerStyle={styles.submit}>
              Submit
            </TaveButton>
          </View>
        )}
      </TabModal>
    );
  }
}

const styles = StyleSheet.create({
  body: { paddingHorizontal: SPACE.XL, paddingBottom: SPACE.XL },
  question: { fontSize: 20, fontWeight: "400" },
  submit: { marginTop: SPACE.XL },
});

export default setupReduxConnection(["ticket"])(PromptModal);
