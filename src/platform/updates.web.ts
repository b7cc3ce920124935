import type { RunningUpdate, Updates } from "./contracts";

// The page's own server says what a tablet would be offered; the restart reloads the page.
async function ask<Answer>(path: string, key: string | null = null): Promise<Answer | null> {
  const response = await fetch(`/updates/${path}?key=${encodeURIComponent(key ?? "")}`);
  const reply = await response.json();
  if (!reply.success) throw new Error(`No update: ${reply.error}`);
  return reply.data;
}

export const updates: Updates = {
  async check(key) {
    const update = await ask<{ mandatory: boolean }>("check", key);
    return update && { isMandatory: update.mandatory };
  },
  async download(key) {
    await ask("download", key);
  },
  async restart() {
    location.reload();
  },
  describe: () => ask<RunningUpdate>("running"),
};
