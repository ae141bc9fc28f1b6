import {
  useCallback,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react';
import { useLocation, useNavigate } from 'react-router';
import { useStore } from 'zustand';
import { isDesktopHost } from '#hosts/facts.ts';
import { useIsMiniProgram } from '#hosts/miniProgram.ts';
import { isPlainBrowserBuild } from '#hosts/facts.ts';
import {
  readReferralAttribution,
  readReferralPayload,
  readWechatReferral,
} from '#features/account/session/referral.ts';
import { readLoginNotice, readReturnTo } from '#features/account/session/returnPath.ts';
import { useCountdown } from '#features/account/session/useCountdown.ts';
import {
  useAppleSignInAvailable,
  useWechatAuthAvailable,
} from '#features/account/session/useNativeSignIn.ts';
import { canUseWechatWebSignIn } from '#features/account/session/wechatStates.ts';
import { capabilitiesOf, type SignInHost } from './capabilities.ts';
import { loadConfig } from './loadConfig.ts';
import type { Login } from './login.ts';
import { createLoginStore, startWithReferral } from './loginStore.ts';
import { useLoginToasts } from './useLoginToasts.ts';

function useSignInHost(): SignInHost {
  const [webSignInWorks] = useState(canUseWechatWebSignIn);
  const nativeWechat = useWechatAuthAvailable();
  const wechatOnWeb = isPlainBrowserBuild() && webSignInWorks;
  return {
    wechat: wechatOnWeb || isDesktopHost() || nativeWechat,
    apple: useAppleSignInAvailable(),
    miniProgram: useIsMiniProgram(),
  };
}

function useIsShown(): () => boolean {
  const shown = useRef(false);
  useEffect(() => {
    shown.current = true;
    return () => void (shown.current = false);
  }, []);
  return useCallback(() => shown.current, []);
}

/** Stays one object for as long as it says the same, whatever else changes in the address. */
function useReferral(query: URLSearchParams, comesFromWechat: boolean) {
  // Who comes back from WeChat comes to another address than the one with the referral.
  const found = readReferralAttribution(query) ?? (comesFromWechat ? readWechatReferral() : {});
  const { referral_code, referral_source_token } = found ?? {};
  return useMemo(
    () => readReferralPayload({ referral_code, referral_source_token }),
    [referral_code, referral_source_token],
  );
}

const unknownConfig = {
  edition: '',
  invite_required: false,
  provider_capabilities: [],
  providers: { sms: false, wechat: false, feishu: false },
};

/** Holds the sign-in page together: its address, its host, the service's offer and what the visitor does. */
export function useLoginPage(givenReturnTo?: string): Login {
  const { pathname, search, hash, state } = useLocation();
  const navigate = useNavigate();
  const toasts = useLoginToasts();
  const { showToast } = toasts;
  const query = useMemo(() => new URLSearchParams(search), [search]);
  const wechatTicket = readWechatTicket(state);
  const referral = useReferral(query, wechatTicket !== undefined);
  const [store] = useState(() => createLoginStore(query.get('method')));
  const config = useStore(store, (page) => page.config) ?? unknownConfig;

  const startOver = useEffectEvent(() => startWithReferral(store, referral, wechatTicket));
  // Before the first sight, or a guest would see the way in for members flash by.
  useLayoutEffect(() => startOver(), [referral]);
  const load = useEffectEvent(() => loadConfig(store));
  useEffect(() => void load(), [search]);

  const notice = readLoginNotice(state);
  useEffect(() => {
    if (!notice) return;
    showToast(notice, 'error');
    const { loginNotice: _, ...rest } = state;
    void navigate({ pathname, search, hash }, { replace: true, state: rest });
  }, [notice, pathname, search, hash, state, navigate, showToast]);

  return {
    store,
    can: capabilitiesOf(config, useSignInHost()),
    returnTo: givenReturnTo ?? readReturnTo(state),
    referral,
    wechatTicket,
    cooldowns: { signIn: useCountdown(), account: useCountdown() },
    navigate,
    ...toasts,
    isShown: useIsShown(),
  };
}

function readWechatTicket(state: unknown): string | undefined {
  const ticket = (Object(state) as Record<string, unknown>).wechatBindTicket;
  return typeof ticket === 'string' && ticket ? ticket : undefined;
}
