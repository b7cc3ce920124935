import { isRefusal } from "@/backoffice/transport";
import { getStore } from "@/running";
import { asyncDelay } from "@/values/wait";
import { showAlert } from "./alerts";

export type Message = [title: string, text: string];

/** Why not, where nothing more is known. */
export const NOT_REACHED = "The back office could not be reached, or refused it. Please try again.";

interface Steps<Reply> {
  /** Asks the back office. Whatever has to be stored also when nobody waits any more is stored in here. */
  send: () => Promise<Reply>;
  /** Closes, or shows what came. */
  done?: (reply: Reply) => void;
  /** Why not. A function chooses by the failure, or shows it its own way and gives nothing. */
  failed: Message | ((failure: unknown) => Message | undefined);
  /** Said in its place when no answer came, for work that must not simply be repeated: it may have been done. */
  unanswered?: Message;
}

/**
 * What a button sets going at the back office: spin, send, hold 250 ms, close, or say why not. One at a time, so that a
 * second tap sends nothing.
 *
 *     private readonly saving = new Submission(this);
 *     private readonly save = () =>
 *       this.saving.run({
 *         send: () => this.props.actions.saveRule(this.state.rule),
 *         done: this.close,
 *         failed: ["Error", "The rule could not be saved."],
 *       });
 *
 *     <TaveButton loading={this.saving.isBusy} onPress={this.save}>Save</TaveButton>
 */
export class Submission {
  private running: object | null = null;

  /** Its owner is drawn anew whenever `isBusy` changes. Without one, a `FullModal` can wait for `run` and spin. */
  constructor(private readonly owner?: { forceUpdate(): void }) {}

  get isBusy(): boolean {
    return this.running !== null;
  }

  /** Never fails. Resolves with whether `done` has had its turn. */
  async run<Reply>({ send, done, failed, unanswered }: Steps<Reply>): Promise<boolean> {
    if (this.running) return false;
    const run = {};
    const start = Date.now();
    this.setRunning(run);
    let outcome: { reply: Reply } | { failure: unknown };
    try {
      outcome = { reply: await send() };
    } catch (failure) {
      outcome = { failure };
    }
    await asyncDelay(start);
    const isAwaited = this.running === run;
    if (isAwaited) this.setRunning(null);
    if ("reply" in outcome) {
      if (isAwaited) done?.(outcome.reply);
      return isAwaited;
    }
    if (!isAwaited && getStore()?.getState().auth.kiosk) return false; // the next customer would read it
    const { failure } = outcome;
    const told = unanswered && !isRefusal(failure) ? unanswered : failed;
    const message = typeof told === "function" ? told(failure) : told;
    if (message) showAlert(...message);
    return false;
  }

  /**
   * For work that tells its own end: it spins until then, and is done once, however often it is asked for. It can ask
   * whether it has been abandoned meanwhile.
   */
  async during(work: (isAwaited: () => boolean) => unknown): Promise<void> {
    if (this.running) return;
    const run = {};
    this.setRunning(run);
    try {
      await work(() => this.running === run);
    } finally {
      if (this.running === run) this.setRunning(null);
    }
  }

  /** For a dialog that opens on another record: the answer to the earlier one closes nothing. A failure is still told. */
  abandon(): void {
    if (this.running) this.setRunning(null);
  }

  private setRunning(run: object | null) {
    this.running = run;
    this.owner?.forceUpdate();
  }
}
