import { create } from 'zustand';
import { onSessionReset } from './generation.ts';

type SetState<State> = (change: Partial<State> | ((state: State) => Partial<State>)) => void;
type ActionsOf<Names extends PropertyKey> = Record<Names, (...inputs: never[]) => unknown>;

/**
 * Creates a store for the user's data, which is reset for each session. If an action ends after its session, its
 * changes are ignored. The signal is aborted at the end of the session.
 */
export function createSessionStore<State extends object, Actions extends ActionsOf<keyof Actions>>(
  firstState: () => State,
  actions: (set: SetState<State>, get: () => State, signal: AbortSignal) => Actions,
) {
  let session: AbortController | undefined;
  let ofSession: Actions;

  function beginSession(): void {
    session?.abort();
    const mine = new AbortController();
    session = mine;
    ofSession = actions(
      (change) => session === mine && store.setState(change as Partial<State & Actions>),
      () => (session === mine ? store.getState() : firstState()),
      mine.signal,
    );
  }

  beginSession();
  const lasting = Object.fromEntries(
    Object.keys(ofSession!).map((name) => [
      name,
      (...inputs: never[]) => ofSession[name as keyof Actions](...inputs),
    ]),
  ) as Actions;
  const store = create<State & Actions>()(() => ({ ...firstState(), ...lasting }));
  onSessionReset(() => {
    beginSession();
    store.setState({ ...firstState(), ...lasting }, true);
  });
  return store;
}
