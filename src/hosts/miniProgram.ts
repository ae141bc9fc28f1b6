import { useSyncExternalStore } from 'react';

declare global {
  interface Window {
    /** Set by WeChat on pages that it shows, not always before their first script runs. */
    __wxjs_environment?: string;
  }
}

/** Whether the page is shown by the web view of the WeChat mini program. */
export function isMiniProgram(): boolean {
  return window.__wxjs_environment === 'miniprogram' || navigator.userAgent.includes('miniProgram');
}

function onWechatReady(changed: () => void): () => void {
  document.addEventListener('WeixinJSBridgeReady', changed);
  return () => document.removeEventListener('WeixinJSBridgeReady', changed);
}

/** `isMiniProgram` for a component, which follows a mark that WeChat sets late. */
export const useIsMiniProgram = (): boolean => useSyncExternalStore(onWechatReady, isMiniProgram);
