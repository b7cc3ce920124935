import { useIsFocused } from "@react-navigation/native";
import { type ReactNode, useState } from "react";
import { BackgroundScreen } from "@/ui/layout/BackgroundScreen";

/** Every sale changes what these screens show. Behind another screen they stay as they were, and cost it nothing. */
export function StockScreen({ children }: { children: ReactNode }) {
  const isInFront = useIsFocused();
  const [shown, setShown] = useState(children);
  if (isInFront && shown !== children) setShown(children);
  return <BackgroundScreen>{shown}</BackgroundScreen>;
}
