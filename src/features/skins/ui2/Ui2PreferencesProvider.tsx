/*
 * Connects the preferences store to React: descendants get the values and an updater through
 * context, and the look gets the same values as props.
 */
import { useEffect, useMemo, type ReactNode } from 'react';
import {
  followUi2Preferences,
  updateUi2Preferences,
  useUi2PreferencesStore,
} from './preferences.ts';
import { Ui2Look } from './Ui2Look.tsx';
import { Ui2PreferencesContext } from './useUi2Preferences.ts';

/** Gives the tree below it the look that the user chose. */
export function Ui2PreferencesProvider({ children }: { children: ReactNode }) {
  const preferences = useUi2PreferencesStore();
  // Keeps the same object until the preferences change, so consumers don't render again
  // needlessly.
  const access = useMemo(() => ({ ...preferences, update: updateUi2Preferences }), [preferences]);
  // The function returns its own unsubscribe, which React runs on unmount.
  useEffect(followUi2Preferences, []);
  return (
    <Ui2PreferencesContext value={access}>
      <Ui2Look {...preferences}>{children}</Ui2Look>
    </Ui2PreferencesContext>
  );
}
