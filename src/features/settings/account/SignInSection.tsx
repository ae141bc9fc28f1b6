/*
 * Lists the ways to sign in to the account and lets the user add missing ones. The user from the
 * auth store says what is bound, and the auth config says what is offered. The Apple and WeChat
 * rows also ask what this device can do, and vanish when they are neither bound nor possible to
 * bind. The password status is loaded separately and shared by the password row and the contact
 * sheet, so a password set in either place shows in both.
 */
import { useEffect, useState } from 'react';
import { accountApi } from '#features/account/api.ts';
import { canUseWechatWebSignIn } from '#features/account/externalSignIn/canUseWechatWebSignIn.ts';
import { hasWechatAuthPlugin } from '#features/account/externalSignIn/nativeSignIn.ts';
import {
  useAppleSignInAvailable,
  useWechatAuthAvailable,
} from '#features/account/externalSignIn/useNativeSignIn.ts';
import { useAuthConfigStore } from '#features/account/session/authConfigStore.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { AppleAccountActions } from '#features/account/signin/binding/AppleAccountActions.tsx';
import type { ContactMode } from '#features/account/signin/binding/bindContact.ts';
import { BindContactSheet } from '#features/account/signin/binding/BindContactSheet.tsx';
import { useAppleBinding } from '#features/account/signin/binding/useAppleBinding.ts';
import { useWechatBinding } from '#features/account/signin/binding/useWechatBinding.ts';
import { isPlainBrowserBuild } from '#hosts/facts.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { ignoreDoubleClick } from '#ui/base/ignoreDoubleClick.ts';
import { useRevalidation } from '#ui/environment/revalidateOnReturn.ts';
import { KeyRoundIcon, MailIcon, MessageCircleIcon, PhoneIcon } from '#ui/icons/icons.ts';
import { PageSection } from '#ui/page/PageSection.tsx';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { SettingsCard } from '../SettingsCard.tsx';
import { SettingsRow } from '../SettingsRow.tsx';
import { PasswordRow } from './PasswordRow.tsx';
import { canUnbindApple, isBound, isOffered } from './signInMethods.ts';

function AppleRow() {
  const { t } = useTranslation();
  const user = useAuthStore((session) => session.user);
  const config = useAuthConfigStore((state) => state.config);
  const available = useAppleSignInAvailable();
  const bound = isBound(user, 'apple');
  // An able device is no use if the config does not offer Apple, and the offer is no use where the
  // sign-in cannot run.
  const canBind = available && isOffered(config, 'apple');
  // Called before the return below, since hooks must not depend on a condition.
  const { appleBinding, startAppleBinding, unbindApple } = useAppleBinding(canBind);
  // Only an Apple ID that is unbound and cannot be bound here is left out. One that is bound stays
  // visible on any device.
  if (!bound && !canBind) return null;
  return (
    <SettingsRow
      icon={KeyRoundIcon}
      label="Apple ID"
      value={t(bound ? 'settings.bound' : 'settings.notBound')}
      action={
        <AppleAccountActions
          bound={bound}
          canBind={canBind}
          canUnbind={canUnbindApple(user)}
          busy={appleBinding}
          onBind={startAppleBinding}
          onUnbind={unbindApple}
        />
      }
    />
  );
}

/**
 * Offers binding only: once WeChat is bound, the row shows that state without an action.
 */
function WechatRow() {
  const { t } = useTranslation();
  const user = useAuthStore((session) => session.user);
  const config = useAuthConfigStore((state) => state.config);
  const nativeWorks = useWechatAuthAvailable();
  // The state initializer runs once per mount, so the check is not repeated on each render. The
  // browser is asked only in a plain browser build.
  const [webWorks] = useState(() => isPlainBrowserBuild() && canUseWechatWebSignIn());
  const bound = isBound(user, 'wechat');
  // Either route is enough. With nativeWorks false, webWorks true and WeChat offered, canBind is
  // true.
  const canBind = (nativeWorks || webWorks) && isOffered(config, 'wechat');
  // The two flags differ in effect: wechatBinding also disables the button, while waitsForWechat
  // changes only its text, so the user can press it again during the wait.
  const { wechatBinding, waitsForWechat, startWechatBinding } = useWechatBinding(canBind);
  if (!bound && !canBind) return null;

  // The text for the wait depends on whether the native plugin is there, not on which flag is set.
  const waitingKey = hasWechatAuthPlugin()
    ? 'settings.wechatAuthorizing'
    : 'settings.wechatBinding';
  return (
    <SettingsRow
      icon={MessageCircleIcon}
      label={t('settings.wechat')}
      value={t(bound ? 'settings.bound' : 'settings.notBound')}
      action={
        !bound && (
          <Button
            variant="secondary"
            size="sm"
            disabled={wechatBinding}
            onClick={ignoreDoubleClick(startWechatBinding)}
          >
            {t(wechatBinding || waitsForWechat ? waitingKey : 'settings.bindWechat')}
          </Button>
        )
      }
    />
  );
}

/** Loads whether the account has a password. */
const usePasswordConfigured = () =>
  useLoaded(
    useAuthStore(({ user }) => user?.id),
    async () => (await accountApi.getPasswordStatus()).configured,
  );

/**
 * Each mode is also the key of the contact in the user object and the mode of the sheet, so the
 * names have to agree. The const assertion keeps them as literal types.
 */
const contacts = [
  { mode: 'phone', icon: PhoneIcon, labelKey: 'settings.phone', bindKey: 'settings.bindPhone' },
  { mode: 'email', icon: MailIcon, labelKey: 'settings.email', bindKey: 'settings.bindEmail' },
] as const;

/** Shows how the user can sign in, and lets them add other ways. */
export function SignInSection() {
  const { t } = useTranslation();
  const { user, loadMe } = useAuthStore();
  const { config, error: configError, load: loadConfig } = useAuthConfigStore();
  // Loaded once here and not in the password row, because the contact sheet needs the status too.
  const passwordConfigured = usePasswordConfigured();
  // Doubles as the open state of the contact sheet: undefined means closed.
  const [binding, setBinding] = useState<ContactMode>();
  // Load the user again. This page may have been open for days, and another device may have added a way to sign in.
  useEffect(() => void loadMe(), [loadMe]);
  // The password status is not taken from the user object, so loading the user does not renew it.
  // It needs a refresh of its own.
  useRevalidation(passwordConfigured.refresh);

  // A config error shows only while there is no config at all. For the contact sheet, a password
  // status that is still loading or has failed counts as not configured, because undefined ===
  // true is false.
  return (
    <PageSection title={t('settings.loginSecurity')}>
      <SettingsCard>
        {contacts.map(({ mode, icon, labelKey, bindKey }) => {
          // Holds the phone number or email address itself when bound, and a falsy value
          // otherwise. The row then says "not bound", even if the user object has something under
          // that key.
          const contact = isBound(user, mode) && user?.[mode];
          // Unlike Apple and WeChat, a contact that is neither bound nor offered keeps its row and
          // only loses the button.
          return (
            <SettingsRow
              key={mode}
              icon={icon}
              label={t(labelKey)}
              value={contact || t('settings.notBound')}
              action={
                !contact &&
                isOffered(config, mode) && (
                  <Button
                    variant="secondary"
                    size="sm"
                    aria-haspopup="dialog"
                    onClick={() => setBinding(mode)}
                  >
                    {t(bindKey)}
                  </Button>
                )
              }
            />
          );
        })}
        <PasswordRow configured={passwordConfigured} />
        <AppleRow />
        <WechatRow />
      </SettingsCard>
      {!config && configError !== undefined && (
        <LoadFailedView variant="inline" cause={configError} onRetry={loadConfig} />
      )}
      <BindContactSheet
        mode={binding}
        passwordConfigured={passwordConfigured.value === true}
        onPasswordConfigured={() => passwordConfigured.replace(true)}
        onClose={() => setBinding(undefined)}
      />
    </PageSection>
  );
}
