/** Asks whose reports to show. */
export { PinPrompt as ReportPinModal } from "@/ui/dialogs/PinPrompt";
