/*
 * Lays out the patrons screen: a search bar and a list beside a pane for the chosen patron. The
 * parts share the "patrons" slice, whose selected id decides whose card is shown. With no patron
 * to show, the pane offers either a prompt or the form for a new one, depending on isCreating. A
 * created patron is put into the slice and selected there, which leads from the form to the card.
 */
import { Component } from "react";
import type { Patron } from "@/records/customers";
import { hasId } from "@/store/changeList";
import { type Connected, setupReduxConnection } from "@/store/setupReduxConnection";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { BackgroundScreen } from "@/ui/layout/BackgroundScreen";
import { Sides } from "@/ui/layout/Sides";
import { ActionBar } from "@/ui/lists/ActionBar";
import { EmptyPane } from "@/ui/lists/EmptyPane";
import { PageContent } from "@/ui/lists/PageContent";
import { Sidebar } from "@/ui/lists/Sidebar";
import { SideRow } from "@/ui/lists/SideRow";
import { FormPane } from "../FormPane";
import { showPhone } from "./contact";
import PatronCard from "./PatronCard";
import PatronCreate from "./PatronCreate";

/** The location's patrons: a list from the back office, the chosen one's profile, and a form for a new one. */
class PatronsScreen extends Component<Connected<"patrons">, { isCreating: boolean }> {
  override state = { isCreating: false };

  /**
   * Gets null when no patron came back; the form is closed even then, and the list stays as it
   * was.
   */
  private readonly handleCreatedPatron = (patron: Patron | null) => {
    const { patrons, actions } = this.props;
    this.setState({ isCreating: false });
    if (!patron) return;
    // The form can return a patron who existed before and may already be listed. Adding that one
    // again would give two rows with the same ID, so only an unlisted patron is put in front.
    const data = patrons.data.some(hasId(patron.ID)) ? patrons.data : [patron, ...patrons.data];
    // Another one may have been opened while this one was on its way.
    const isOtherOpen = patrons.data.some(hasId(patrons.selected));
    // If patron 7 is open when patron 9 arrives, 7 stays selected and 9 just joins the list. A
    // selected id that isn't in the list doesn't count as open, so 9 would then be selected.
    actions.updateSlice({ patrons: { data, selected: isOtherOpen ? patrons.selected : patron.ID } });
  };

  private readonly closeCard = () => this.props.actions.updateSlice({ patrons: { selected: null } });

  override render() {
    return (
      <BackgroundScreen>
        <ActionBar sliceName="patrons" placeholder="Search for a patron name or number" />
        <Sides>
          <Sidebar<Patron> sliceName="patrons" route="patrons" renderItem={renderPatron} />
          <PageContent<Patron>
            sliceName="patrons"
            scrollEnabled
            renderElement={(patron, view) => <PatronCard patron={patron} scrollRef={view} onBack={this.closeCard} />}
            renderEmpty={this.renderEmpty}
          />
        </Sides>
      </BackgroundScreen>
    );
  }

  /**
   * An arrow field, so it can be handed over without binding and reads isCreating at the time it
   * is called.
   */
  private readonly renderEmpty = () =>
    this.state.isCreating ? (
      <FormPane onBack={() => this.setState({ isCreating: false })}>
        <PatronCreate onCreate={this.handleCreatedPatron} />
      </FormPane>
    ) : (
      <EmptyPane
        title="Select a Patron"
        text="View order history, loyalty and more."
        picture={require("../../../assets/images/customers/patrons.png")}
      >
        <TaveButton onPress={() => this.setState({ isCreating: true })}>Create a Patron</TaveButton>
      </EmptyPane>
    );
}

const renderPatron = ({ FULL_NAME, PHONE }: Patron, color: string) => (
  <SideRow color={color} title={FULL_NAME || "Unnamed Patron"} detail={showPhone(PHONE)} />
);

export default setupReduxConnection(["patrons"])(PatronsScreen);
