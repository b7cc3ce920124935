import { systemAlert } from "@/platform/alert";

/** Asks a question. "Yes" resolves; "No" rejects without a value, and so does leaving it unanswered. */
export const confirmAlert = (title: string, message?: string): Promise<true> =>
  new Promise((resolve, reject) =>
    systemAlert(
      title,
      message,
      [
        { text: "Yes", onPress: () => resolve(true) },
        { text: "No", style: "cancel", onPress: () => reject() },
      ],
      () => reject(),
    ),
  );
