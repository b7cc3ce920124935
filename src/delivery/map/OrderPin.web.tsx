import { COLORS } from "@/ui/colors";
import { Icon } from "@/ui/text/Icon";
import { PIN, type PinProps } from "./liftTags";

/** The same in bare elements, which the map's own sheet styles: hundreds of views take a browser three times as long. */
export const OrderPin = ({ tags, lift }: PinProps) => (
  <>
    {[...tags].reverse().map(({ text, color }) => (
      <span key={text} className="map-tag" style={{ boxShadow: `inset 5px 0 ${color}` }}>
        {text}
      </span>
    ))}
    {lift > 0 && <span className="map-stem" style={{ height: lift }} />}
    {tags.length === 1 ? (
      <span className="map-point" style={{ borderTopColor: tags[0]!.color }} />
    ) : (
      <Icon name="layer-group" size={PIN.height} color={COLORS.ACCENT} />
    )}
  </>
);
