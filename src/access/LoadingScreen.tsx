import { Center } from "@/ui/Center";
import { COLORS, WHITE } from "@/ui/colors";
import { Spinner } from "@/ui/Spinner";

export const LoadingScreen = () => (
  <Center flex background={WHITE}>
    <Spinner size={48} color={COLORS.ACCENT} />
  </Center>
);
