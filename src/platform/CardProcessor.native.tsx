import { StripeProvider } from "@stripe/stripe-react-native";
import { StripeTerminalProvider } from "@stripe/stripe-terminal-react-native";
import type { CardProcessorProps } from "./contracts";

const errorLanguage = { type: "cardLanguagePreferenceIfAvailable" } as const;

/** The card processor's two SDKs: for payments, and for Bluetooth readers. The second waits until it is needed. */
export const CardProcessor = ({ publishableKey, fetchToken, children }: CardProcessorProps) => (
  <StripeProvider publishableKey={publishableKey}>
    <StripeTerminalProvider logLevel="verbose" tokenProvider={fetchToken} localeConfig={errorLanguage}>
      {children}
    </StripeTerminalProvider>
  </StripeProvider>
);
