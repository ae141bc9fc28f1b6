/*
 * React hooks that tell a component whether native Apple or WeChat sign-in can be offered. Both
 * start with false and change only when the plugin has answered, and both ignore answers that
 * arrive after unmounting.
 */
import { useEffect, useState } from 'react';
import {
  hasWechatAuthPlugin,
  isAppleSignInAvailable,
  isWechatAuthAvailable,
} from './nativeSignIn.ts';

export function useAppleSignInAvailable(): boolean {
  const [available, setAvailable] = useState(false);
  useEffect(() => {
    let shown = true;
    void isAppleSignInAvailable().then((answer) => shown && setAvailable(answer));
    return () => void (shown = false);
  }, []);
  return available;
}

/**
 * Whether the WeChat app can be used. Checks again each time the page becomes visible, because the user may have
 * installed WeChat.
 */
export function useWechatAuthAvailable(): boolean {
  const [available, setAvailable] = useState(false);
  useEffect(() => {
    if (!hasWechatAuthPlugin()) return undefined;
    // Number of the latest check. If check 1 is still waiting when check 2 starts, its own number
    // 1 no longer equals 2, and its answer is dropped.
    let newest = 0;
    const check = async () => {
      newest += 1;
      const own = newest;
      setAvailable(false);
      if (document.hidden) return;
      const answer = await isWechatAuthAvailable();
      if (own === newest) setAvailable(answer);
    };
    void check();
    document.addEventListener('visibilitychange', check);
    // Also fires when the browser restores the page from its back/forward cache.
    window.addEventListener('pageshow', check);
    return () => {
      // Makes the number of any waiting check outdated, so it can't set state after the cleanup.
      newest += 1;
      document.removeEventListener('visibilitychange', check);
      window.removeEventListener('pageshow', check);
    };
  }, []);
  return available;
}
