import { createContext, useContext } from 'react';
import type { Ui2Preferences } from './preferences.ts';

interface Ui2PreferencesAccess extends Ui2Preferences {
  /** Lays the change over the preferences and keeps them on this device. */
  update(change: Partial<Ui2Preferences>): true;
}

export const Ui2PreferencesContext = createContext<Ui2PreferencesAccess | undefined>(undefined);

/** The chosen look and how to change it; nothing outside the provider. */
export const useUi2Preferences = (): Ui2PreferencesAccess | undefined =>
  useContext(Ui2PreferencesContext);
