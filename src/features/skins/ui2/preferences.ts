import { create } from 'zustand';
import { storedText } from '#base/stored.ts';
import { isAppearance } from '../appearance.ts';
import type { Appearance } from '../ids.ts';
import { readStoredAppearance } from '../skinStore.ts';
import { getUi2Theme, type Ui2ThemeId } from './themes.ts';

/** The look that the user chose. */
export interface Ui2Preferences {
  theme: Ui2ThemeId;
  appearance: Appearance;
}

/** The appearance may have been chosen in the first-generation interface. */
export const defaultUi2Preferences: Ui2Preferences = {
  theme: getUi2Theme().id,
  appearance: readStoredAppearance(),
};

const stored = storedText('vorlane.ui2.preferences');

/** The preferences that were stored as this text, with the default for whatever is missing or unknown. */
export function parseUi2Preferences(text?: string | null): Ui2Preferences {
  if (!text) return defaultUi2Preferences;
  try {
    const { theme, appearance } = JSON.parse(text);
    return {
      theme: getUi2Theme(theme).id,
      appearance: isAppearance(appearance) ? appearance : defaultUi2Preferences.appearance,
    };
  } catch {
    return defaultUi2Preferences;
  }
}

export const readUi2Preferences = (): Ui2Preferences => parseUi2Preferences(stored.read());

/** The preferences as they are now. Every window of the client follows the others. */
export const useUi2PreferencesStore = create<Ui2Preferences>()(readUi2Preferences);

export function updateUi2Preferences(change: Partial<Ui2Preferences>): true {
  useUi2PreferencesStore.setState(change);
  stored.write(JSON.stringify(useUi2PreferencesStore.getState()));
  return true;
}

/** Takes over what another window has chosen. Gives what stops it. */
export function followUi2Preferences(): () => void {
  const follow = ({ key, newValue }: StorageEvent) => {
    // Without a key the whole storage was cleared.
    if (key === 'vorlane.ui2.preferences' || key === null)
      useUi2PreferencesStore.setState(parseUi2Preferences(newValue));
  };
  window.addEventListener('storage', follow);
  return () => window.removeEventListener('storage', follow);
}
