import { useEffect, useState } from "react";
import { useDispatch, useSelector } from "react-redux";
import { confirmDisplay } from "@/store/actions/devices/asDisplay";
import { emptySale } from "@/store/actions/devices/display";
import type { Dispatch, RootState } from "@/store/reducer";
import { onSignOfLife } from "@/store/signsOfLife";
import { type DisplayRoute, displayNavigate, getRestingScreen } from "./displayNavigate";
import { followRegister } from "./followRegister";
import { Pings } from "./parts";
import { finishedTicketOf, greetedOf } from "./sale";

/** These stay until the guest has answered. All others are the register's to move. */
const GUESTS: DisplayRoute[] = ["Rewards", "Receipt", "Complete", "Phone", "Email", "New"];

/** How long a guest's screen stays untouched, and one of the register's without its news. */
const IDLE_MS = 30_000;
/** The register is asked before: it may have nothing new to say, and one answer may get lost. */
const PINGS_MS = [20_000, 25_000];
/** The cashier has begun the next sale. */
const OUTDATED_MS = 10_000;

/**
 * Puts away what the display knows of a guest who has left: the next one would read their name, number and order, and
 * take their points.
 */
export function GuestClock({ screen }: { screen: DisplayRoute }) {
  const dispatch = useDispatch<Dispatch>();
  const display = useSelector((state: RootState) => state.display);
  const news = display.state;
  const finished = finishedTicketOf(display)?.UNIQUE_ID;
  const [first] = useState(finished);
  const isGuests = GUESTS.includes(screen);
  const isEmpty = screen === "Entry" || (screen === "Home" && !greetedOf(display));

  useEffect(() => {
    if (!isGuests) return;
    let timer: ReturnType<typeof setTimeout>;
    const wait = () => {
      clearTimeout(timer);
      timer = setTimeout(() => displayNavigate(getRestingScreen()), finished === first ? IDLE_MS : OUTDATED_MS);
    };
    wait();
    const stop = onSignOfLife(wait);
    return () => {
      clearTimeout(timer);
      stop();
    };
  }, [isGuests, finished, first]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: all news of the register begin the wait anew
  useEffect(() => {
    if (isGuests || isEmpty) return;
    const pings = PINGS_MS.map((pause) => setTimeout(() => dispatch(confirmDisplay("ping", "pong")), pause));
    const end = setTimeout(() => {
      dispatch(followRegister({ payload: { ...emptySale(), isGivenUp: true } }));
      displayNavigate("Home");
    }, IDLE_MS);
    return () => {
      for (const timer of [...pings, end]) clearTimeout(timer);
    };
  }, [dispatch, isGuests, isEmpty, news]);

  return news?.isGivenUp ? <Pings period={IDLE_MS} /> : null; // it may only have slept
}
