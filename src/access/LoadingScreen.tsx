/*
 * Centres a large spinner on a white page, without state or props.
 */
import { COLORS, WHITE } from "@/ui/colors";
import { Center } from "@/ui/layout/Center";
import { Spinner } from "@/ui/layout/Spinner";

export const LoadingScreen = () => (
  <Center flex background={WHITE}>
    <Spinner size={48} color={COLORS.ACCENT} />
  </Center>
);
