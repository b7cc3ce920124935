import { Component, createRef } from "react";
import { StyleSheet, View } from "react-native";
import { StockRequests } from "@/backoffice/SupplyRequests";
import type { Ingredient } from "@/records/stock";
import { ConfirmModal } from "@/ui/dialogs/ConfirmModal";
import { Submission } from "@/ui/dialogs/Submission";
import { CardTitle } from "@/ui/layout/CardTitle";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { formatNumberCommas } from "@/values/money";
import { MAY_BE_BOOKED, refused } from "../common/messages";
import { Box, Note, Pair, WorkButton } from "../common/parts";
import { CreateProductionEventModal } from "./CreateProductionEventModal";
import { shownStock } from "./figures";
import { QuickStockModal } from "./QuickStockModal";
import { RecordWasteModal } from "./RecordWasteModal";

/** One ingredient, and what can be done to its stock. `ingredients` are all, for its sub-recipe. */
export class SupplyItemCard extends Component<{ ingredient: Ingredient; ingredients: Ingredient[] }> {
  private readonly quickStock = createRef<QuickStockModal>();
  private readonly production = createRef<CreateProductionEventModal>();
  private readonly waste = createRef<RecordWasteModal>();
  private readonly question = createRef<ConfirmModal>();
  private readonly wasting = new Submission(this);

  private readonly wasteRemaining = async () => {
    if (!(await this.question.current?.open())) return;
    await this.wasting.run({
      send: () => StockRequests.resetStock(this.props.ingredient.ID, { NEW_QUANTITY: 0, RECORD_WASTE: true }),
      failed: refused("Waste Not Recorded"),
      unanswered: MAY_BE_BOOKED,
    });
  };

  override render() {
    const { ingredient, ingredients } = this.props;
    const stock = `${formatNumberCommas(shownStock(ingredient))} ${ingredient.DISPLAY_UNIT?.NAME ?? ""}`;
    return (
      <>
        <CardTitle title={ingredient.NAME} />
        <Box title="Current Stock" end={<TaveText>{stock}</TaveText>}>
          <Note>
            Products and modifiers attached to this ingredient will become unavailable on the website and mobile app
            when out of stock. The POS will show as out of stock and present a warning before charging.
          </Note>
        </Box>
        <View style={styles.buttons}>
          <Pair>
            <WorkButton flex onPress={() => this.quickStock.current?.open(ingredient)}>
              Adjust Stock
            </WorkButton>
            <WorkButton flex onPress={() => this.production.current?.open(ingredient)}>
              Create Production Event
            </WorkButton>
          </Pair>
          <Pair>
            <WorkButton flex alt onPress={() => this.waste.current?.open(ingredient)}>
              Record Waste
            </WorkButton>
            <WorkButton flex alt loading={this.wasting.isBusy} onPress={() => void this.wasteRemaining()}>
              Waste Remaining
            </WorkButton>
          </Pair>
        </View>
        <QuickStockModal ref={this.quickStock} />
        <CreateProductionEventModal ref={this.production} ingredients={ingredients} />
        <RecordWasteModal ref={this.waste} />
        <ConfirmModal
          ref={this.question}
          title="Waste Remaining Stock"
          message="Are you sure you want to waste remaining stock?"
        />
      </>
    );
  }
}

const styles = StyleSheet.create({ buttons: { marginTop: SPACE.XL, gap: SPACE.L } });
