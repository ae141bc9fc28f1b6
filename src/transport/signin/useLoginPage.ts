/*
 * Builds the Login object that the sign-in forms work with. A store, created once, holds the forms
 * and the service's offer, while the address and its navigation state supply the referral, the
 * ticket and any notice. Effects then fill the store, first from the referral and then from the
 * service. What the visitor can do is worked out on each render from the offer and the host.
 */
import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { useLocation, useNavigate } from 'react-router';
import { useStore } from 'zustand';
import { isDesktopHost } from '#shell/hosts/facts.ts';
import { useIsMiniProgram } from '#shell/hosts/miniProgram.ts';
import { isPlainBrowserBuild } from '#transport/http/buildConfig.ts';
import { readReferralAttribution, readWechatReferral } from '#transport/session/referral.ts';
import { readLoginNotice, readReturnTo } from '#transport/session/returnPath.ts';
import { useCountdown } from '#transport/session/useCountdown.ts';
import {
  useAppleSignInAvailable,
  useWechatAuthAvailable,
} from '#transport/session/useNativeSignIn.ts';
import { canUseWechatWebSignIn } from '#transport/session/wechatStates.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { capabilitiesOf, type SignInHost } from './capabilities.ts';
import { loadConfig } from './loadConfig.ts';
import type { Login } from './login.ts';
import { createLoginStore, startWithReferral } from './loginStore.ts';

function useSignInHost(): SignInHost {
  const [webSignInWorks] = useState(canUseWechatWebSignIn);
  // Called on its own line, because after an || the hook would be skipped whenever an earlier
  // condition holds.
  const nativeWechat = useWechatAuthAvailable();
  const wechatOnWeb = isPlainBrowserBuild() && webSignInWorks;
  return {
    wechat: wechatOnWeb || isDesktopHost() || nativeWechat,
    apple: useAppleSignInAvailable(),
    miniProgram: useIsMiniProgram(),
  };
}

/**
 * Returns a function that stays the same and tells, when called, whether the page is still
 * mounted. Work that finishes late can ask it, since a value from an earlier render would be out
 * of date.
 */
function useIsShown(): () => boolean {
  const shown = useRef(false);
  useEffect(() => {
    shown.current = true;
    return () => void (shown.current = false);
  }, []);
  return useCallback(() => shown.current, []);
}

/**
 * Stands in until the offer has arrived, and after loading it has failed: no provider is available
 * and no invite is required.
 */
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
  const showToast = useToast();
  // Kept until the search changes, so that the referral keeps its identity too. The effects below
  // depend on it, and a new object on every render would load the offer again and again.
  const query = useMemo(() => new URLSearchParams(search), [search]);
  const wechatTicket = readWechatTicket(state);
  // Who comes back from WeChat comes to another address than the one with the referral.
  const referral = useMemo(
    () => readReferralAttribution(query) ?? (wechatTicket ? readWechatReferral() : undefined),
    [query, wechatTicket],
  );
  const [store] = useState(() => createLoginStore(query.get('method') === 'other'));
  const config = useStore(store, (page) => page.config) ?? unknownConfig;

  useEffect(() => startWithReferral(store, referral), [store, referral]);
  useEffect(() => void loadConfig(store, referral), [store, referral]);

  const notice = readLoginNotice(state);
  // Shows the notice once, then replaces the history entry with the same address and state, only
  // without the notice. The rest of the state, such as the ticket, survives.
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
    showToast,
    reportFailure: useErrorToast(),
    isShown: useIsShown(),
  };
}

/**
 * Object() turns null or undefined into an empty object, so the lookup can't throw. An empty
 * string counts as no ticket.
 */
function readWechatTicket(state: unknown): string | undefined {
  const ticket = (Object(state) as Record<string, unknown>).wechatBindTicket;
  return typeof ticket === 'string' && ticket ? ticket : undefined;
}
