/*
 * Offers the sign-in methods that need no form and passes the chosen one to `openExternalWay`. The
 * capabilities decide which buttons appear: the mini program has its own button above the divider,
 * and the divider is shown only if WeChat or Apple follows. If none of them is available, nothing
 * is rendered.
 */
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { IconButton } from '#ui/base/IconButton.tsx';
import { ignoreDoubleClick } from '#ui/base/ignoreDoubleClick.ts';
import { AppleSignInButton } from '../external/AppleSignInButton.tsx';
import { openExternalWay } from '../external/openExternalWay.ts';
import { useBusy, useLogin, useLoginState } from '../LoginContext.ts';

/** Buttons for signing in through WeChat or Apple. */
export function OtherMethods() {
  const { t } = useTranslation();
  const login = useLogin();
  const { can } = login;
  // Tells which button started the current sign-in. With 'apple', only the Apple button is shown
  // as busy; with 'miniProgram', the mini program button is disabled.
  const runningMethod = useLoginState((state) => state.runningMethod);
  // Disables the WeChat and Apple buttons together, so that neither can be pressed while the page
  // is busy with something else.
  const busy = useBusy();
  return (
    <>
      {can.miniProgram && (
        <Button
          variant="secondary"
          size="lg"
          disabled={runningMethod === 'miniProgram'}
          onClick={() => void openExternalWay(login, 'miniProgram')}
        >
          {t('miniProgramAuth.signIn')}
        </Button>
      )}
      {(can.wechat || can.apple) && (
        <>
          <div className="vl-login__divider">{t('login.otherMethods')}</div>
          {can.apple && (
            <AppleSignInButton
              disabled={busy}
              busy={runningMethod === 'apple'}
              onClick={ignoreDoubleClick(() => void openExternalWay(login, 'apple'))}
            />
          )}
          {can.wechat && (
            <IconButton
              className="size-11 justify-self-center rounded-lg border border-line bg-panel transition-colors hover:bg-surface disabled:opacity-45"
              aria-label={t('login.wechatSignIn')}
              aria-busy={runningMethod === 'wechat'}
              disabled={busy}
              onClick={ignoreDoubleClick(() => void openExternalWay(login, 'wechat'))}
            >
              <img className="size-6" src="/brands/wechat.svg" alt="" />
            </IconButton>
          )}
        </>
      )}
    </>
  );
}
