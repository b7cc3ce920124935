import { type ReactNode, useEffect, useRef, useState } from "react";
import { ScrollView, View } from "react-native";
import { PillButton } from "@/ui/buttons/PillButton";
import { SquareButton } from "@/ui/buttons/SquareButton";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { TaveroButton } from "@/ui/buttons/TaveroButton";
import { COLORS } from "@/ui/colors";
import { Checkmark } from "@/ui/fields/Checkmark";
import { Icon } from "@/ui/text/Icon";

const nothing = () => {};

export default function Buttons() {
  const [isTicked, setTicked] = useState(true);
  const pill = useRef<PillButton>(null);
  useEffect(() => pill.current?.startLoading(), []);
  return (
    <ScrollView contentContainerStyle={{ padding: 24, gap: 20, backgroundColor: "#FAFAFC" }}>
      <Line>
        <TaveButton onPress={nothing}>Save</TaveButton>
        <TaveButton onPress={nothing} loading>
          Save
        </TaveButton>
        <TaveButton onPress={nothing} alt>
          Cancel
        </TaveButton>
        <TaveButton onPress={nothing} grayed>
          Grayed
        </TaveButton>
        <TaveButton onPress={nothing} disabled>
          Disabled
        </TaveButton>
        <TaveButton onPress={nothing} remove>
          Remove
        </TaveButton>
      </Line>
      <Line>
        <TaveButton onPress={nothing} alt loading>
          Alt, loading
        </TaveButton>
        <TaveButton onPress={nothing} alt grayed>
          Alt, grayed
        </TaveButton>
        <TaveButton onPress={nothing} alt disabled>
          Alt, disabled
        </TaveButton>
        <TaveButton onPress={nothing} icon={<Icon name="print" size={18} color="white" solid mr={12} />}>
          With icon
        </TaveButton>
      </Line>
      <Line>
        <TaveroButton onPress={nothing}>Card</TaveroButton>
        <TaveroButton onPress={nothing} loading>
          Cash
        </TaveroButton>
        <TaveroButton onPress={nothing} grayed loading>
          Grayed
        </TaveroButton>
        <TaveroButton onPress={nothing} clear>
          Clear
        </TaveroButton>
        <TaveroButton onPress={nothing} disabled>
          Disabled
        </TaveroButton>
        <TaveroButton onPress={nothing} remove>
          Remove
        </TaveroButton>
      </Line>
      <Line>
        <PillButton label="Pill" onTouch={nothing} />
        <PillButton label="Pill, loading" onTouch={nothing} ref={pill} />
        <PillButton label="Slim" slim onTouch={nothing} />
        <PillButton label="Disabled" disabled onTouch={nothing} />
      </Line>
      <Line>
        <SquareButton icon="bars" onPress={nothing} />
        <SquareButton icon="sliders-h" white onPress={nothing} />
        <SquareButton icon="cog" white iconColor={COLORS.ACCENT} onPress={nothing} />
        <SquareButton icon="clock" light onPress={nothing} />
        <SquareButton icon="times" buttonSize={36} iconSize={16} onPress={nothing} />
        <Icon name="times" size={20} color={COLORS.TEXT_DARK_GRAY} p={12} onTouch={nothing} />
      </Line>
      <Checkmark label="Print a receipt" value={isTicked} onPress={() => setTicked(!isTicked)} />
      <Checkmark label="Not ticked" value={false} onPress={nothing} />
    </ScrollView>
  );
}

const Line = ({ children }: { children: ReactNode }) => (
  <View style={{ flexDirection: "row", alignItems: "center", flexWrap: "wrap", gap: 16 }}>{children}</View>
);
