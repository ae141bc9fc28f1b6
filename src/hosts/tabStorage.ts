import { hasLastingTabs } from './facts.ts';

/**
 * Returns the storage for data that must survive a reload of this tab. Native applications lose `sessionStorage` when
 * they end, so they use `localStorage`.
 */
export const tabStorage = (): Storage =>
  hasLastingTabs() ? window.sessionStorage : window.localStorage;
