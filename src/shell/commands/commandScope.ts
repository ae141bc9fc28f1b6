import { createContext, useContext } from 'react';
import type { NavigateOptions, To } from 'react-router';

/** What commands know of where the user is, and the ways from there. */
export interface CommandScope {
  /** The project that the page belongs to. */
  projectId?: string;
  /** The sidebar lists projects and threads, not recordings. */
  atWork: boolean;
  /** A recording runs. */
  capturing: boolean;
  dark: boolean;
  /** Opens a page, and closes what lies over it: the page may be open already. */
  go: (to: To, options?: NavigateOptions) => Promise<void>;
  /** Opens one of the main pages, which take each other's place in the history. */
  goToTab: (to: To) => void;
  /** Absent where the theme has one appearance only. */
  setDark?: (dark: boolean) => void;
  /** Asks first. */
  signOut: () => void;
}

export const PlaceContext = createContext<CommandScope | undefined>(undefined);

export const useCommandScope = (): CommandScope => useContext(PlaceContext)!;
