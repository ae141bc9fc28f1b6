import { useSyncExternalStore } from 'react';

declare global {
  interface Window {
    /** Set by WeChat on pages that it shows, but sometimes only after the page's first script has run. */
    __wxjs_environment?: string;
  }
}

/** Whether the WeChat mini program shows this page. */
export function isMiniProgram(): boolean {
  return window.__wxjs_environment === 'miniprogram' || navigator.userAgent.includes('miniProgram');
}

function onWechatReady(changed: () => void): () => void {
  document.addEventListener('WeixinJSBridgeReady', changed);
  return () => document.removeEventListener('WeixinJSBridgeReady', changed);
}

/** Returns `isMiniProgram` in a component. WeChat may identify itself late, and the component then renders again. */
export const useIsMiniProgram = (): boolean => useSyncExternalStore(onWechatReady, isMiniProgram);
