import { useEffect, useEffectEvent, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { useLocation, useNavigate } from 'react-router';
import { useStore } from 'zustand';
import { canUseWechatWebSignIn } from '#features/account/externalSignIn/canUseWechatWebSignIn.ts';
import {
  useAppleSignInAvailable,
  useWechatAuthAvailable,
} from '#features/account/externalSignIn/useNativeSignIn.ts';
import {
  readReferralAttribution,
  readReferralPayload,
  readWechatReferral,
} from '#features/account/session/referral.ts';
import { readLoginNotice, readReturnTo } from '#features/account/session/returnPath.ts';
import { useCountdown } from '#features/account/session/useCountdown.ts';
import { isDesktopHost, isPlainBrowserBuild } from '#hosts/facts.ts';
import { useIsMiniProgram } from '#hosts/miniProgram.ts';
import { useIsMounted } from '#ui/base/useIsMounted.ts';
import { type ReportFailure, useErrorToast } from '#ui/toast/useErrorToast.ts';
import { type ShowToast, useToast } from '#ui/toast/useToast.ts';
import { capabilitiesOf, type SignInHost } from './capabilities.ts';
import { loadConfig } from './loadConfig.ts';
import type { Login } from './login.ts';
import { createLoginStore, startWithReferral } from './loginStore.ts';
import { restoreCodeForm, sentCode } from './sentCode.ts';

/**
 * Returns functions that show a toast or remove the last toast. A new attempt removes the error of the previous
 * attempt.
 */
function useLoginToasts() {
  const show = useToast();
  const report = useErrorToast();
  const dismissLast = useRef(() => {});
  return useMemo(() => {
    const rememberDismiss = (dismiss: () => void) => (dismissLast.current = dismiss);
    const showToast: ShowToast = (...toast) => rememberDismiss(show(...toast));
    const reportFailure: ReportFailure = (...failure) => rememberDismiss(report(...failure));
    return { showToast, reportFailure, dismissToast: () => dismissLast.current() };
  }, [show, report]);
}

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

/**
 * Returns the referral of this visit. The object changes only with the referral itself, because every new object resets
 * the form.
 */
function useReferral(query: URLSearchParams, comesFromWechat: boolean) {
  // The address to which WeChat returns doesn't contain the referral, so read the stored referral.
  const found = readReferralAttribution(query) ?? (comesFromWechat ? readWechatReferral() : {});
  const { referral_code, referral_source_token } = found ?? {};
  return useMemo(
    () => readReferralPayload({ referral_code, referral_source_token }),
    [referral_code, referral_source_token],
  );
}

/** Removes the record of the sent code when the user leaves the page. */
function useCodeRemoval(isShown: () => boolean): void {
  useEffect(() => {
    const forgetCode = () => isShown() || sentCode.remove();
    // React's strict mode ends every effect once and starts it again, so check a moment later whether the page is
    // really closed.
    return () => queueMicrotask(forgetCode);
  }, [isShown]);
}

/** Shows once why the user is signed out, and removes this notice from the history entry. */
function useLoginNotice(showToast: ShowToast): void {
  const { pathname, search, hash, state } = useLocation();
  const navigate = useNavigate();
  const notice = readLoginNotice(state);
  useEffect(() => {
    if (!notice) return;
    // `isAskedFor` is set if the user has signed out, and not if the session has ended by itself.
    showToast(notice, state.isAskedFor ? 'success' : 'error');
    const { loginNotice: _, isAskedFor: _asked, ...rest } = state;
    void navigate({ pathname, search, hash }, { replace: true, state: rest });
  }, [notice, pathname, search, hash, state, navigate, showToast]);
}

const unknownConfig = {
  edition: '',
  invite_required: false,
  provider_capabilities: [],
  providers: { sms: false, wechat: false, feishu: false },
};

/**
 * Collects everything that the sign-in page needs: the parameters of the address, the sign-in methods and the state of
 * the forms.
 */
export function useLoginPage(givenReturnTo?: string): Login {
  const { search, state } = useLocation();
  const navigate = useNavigate();
  const toasts = useLoginToasts();
  const query = useMemo(() => new URLSearchParams(search), [search]);
  const wechatTicket = readWechatTicket(state);
  const referral = useReferral(query, wechatTicket !== undefined);
  const [store] = useState(() => {
    const created = createLoginStore(query.get('method'));
    restoreCodeForm(created);
    return created;
  });
  const config = useStore(store, (page) => page.config) ?? unknownConfig;

  const startOver = useEffectEvent(() => startWithReferral(store, referral, wechatTicket));
  // Use a layout effect, so that a referred user doesn't see the sign-in form for a moment before the registration
  // form.
  useLayoutEffect(() => startOver(), [referral]);
  const load = useEffectEvent(() => loadConfig(store));
  // A new address may contain a referral, which selects the registration form. `loadConfig` replaces this form if the
  // service doesn't support it.
  useEffect(() => void load(), [search]);

  const isShown = useIsMounted();
  useCodeRemoval(isShown);
  useLoginNotice(toasts.showToast);

  return {
    store,
    can: capabilitiesOf(config, useSignInHost()),
    returnTo: givenReturnTo ?? readReturnTo(state),
    referral,
    wechatTicket,
    cooldowns: { signIn: useCountdown(), account: useCountdown() },
    navigate,
    ...toasts,
    isShown,
  };
}

function readWechatTicket(state: unknown): string | undefined {
  const ticket = (Object(state) as Record<string, unknown>).wechatBindTicket;
  return typeof ticket === 'string' && ticket ? ticket : undefined;
}
