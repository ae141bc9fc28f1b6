import { hasLastingTabs } from './facts.ts';

/** Returns the storage for what must survive a reload of this tab. Applications forget `sessionStorage` when they end. */
export const tabStorage = (): Storage =>
  hasLastingTabs() ? window.sessionStorage : window.localStorage;
