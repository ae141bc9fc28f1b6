import { isNativeShell } from './facts.ts';

/**
 * Returns the storage for data that must survive a reload of this tab. Native applications lose `sessionStorage` when
 * they end, so they use `localStorage`.
 */
export const tabStorage = (): Storage =>
  isNativeShell() ? window.localStorage : window.sessionStorage;
