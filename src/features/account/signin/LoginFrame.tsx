/*
 * Lays out the sign-in page around whichever panel the state calls for. shownPanel derives the
 * panel from the store and the login context, and the title, description, notices and tabs all
 * follow from it before LoginPanel renders the form itself. It must be rendered inside
 * LoginContext, because useLogin assumes that a value is there.
 */
import { useIsMiniProgram } from '#hosts/miniProgram.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Notice } from '#ui/base/Notice.tsx';
import { Spinner } from '#ui/base/Spinner.tsx';
import { SegmentedTabs } from '#ui/form/SegmentedTabs.tsx';
import { FolderIcon } from '#ui/icons/icons.ts';
import { PageHeader } from '#ui/page/PageHeader.tsx';
import { MiniProgramAppHint } from './external/MiniProgramAppHint.tsx';
import { useLogin, useLoginState } from './LoginContext.ts';
import { LoginPanel } from './LoginPanel.tsx';
import { showMode } from './showMode.ts';
import { shownPanel, titleOf } from './shownPanel.ts';
import { SignInShell } from './SignInShell.tsx';

/** Renders the sign-in page: title, notices, tabs and the current form. */
export function LoginFrame() {
  const { t } = useTranslation();
  const login = useLogin();
  const { can, returnTo } = login;
  const panel = useLoginState((state) => shownPanel(state, login));
  const title = useLoginState(({ mode }) => titleOf(panel, mode, login));
  const entering = useLoginState((state) => state.entering);
  // An invitation needs at least one character after the slash: "/project-invitations/abc?x=1"
  // matches, while "/project-invitations/" and "/project-invitations/?x=1" don't.
  const isInvited = /^\/project-invitations\/[^/?#]/.test(returnTo);
  // With just one of the two methods there is nothing to switch between, so the tabs are left out.
  const hasChoice = can.codeSignIn && can.passwordSignIn;

  // The useIsMiniProgram hook below must stay on the left of its &&, so that it runs on every
  // render.
  return (
    <SignInShell>
      <PageHeader
        hero
        className={panel === 'wechat' ? undefined : 'vl-login__welcome'}
        title={t(title)}
        description={
          panel !== 'reset' && t(panel === 'wechat' ? 'wechatBind.subtitle' : 'login.about')
        }
      />
      {isInvited && panel !== 'wechat' && (
        <Notice tone="accent" icon={<FolderIcon size={18} />}>
          <strong>{t('projects.polish.loginToJoin')}</strong>
          <p className="text-muted">{t('projects.polish.loginToJoinHint')}</p>
        </Notice>
      )}
      {entering && (
        <output className="vl-login__entering">
          <Spinner size={18} />
          {t('login.entering')}
        </output>
      )}
      {(panel === 'sms' || panel === 'account') && hasChoice && (
        <SegmentedTabs
          label={t('login.signIn')}
          value={panel}
          onChange={(mode) => showMode(login, mode)}
          tabs={[
            { value: 'account', label: t('login.passwordSignIn') },
            { value: 'sms', label: t('login.smsCodeSignIn') },
          ]}
        />
      )}
      <LoginPanel panel={panel} />
      {useIsMiniProgram() && <MiniProgramAppHint />}
    </SignInShell>
  );
}
