/*
 * Shows whether an Apple ID is bound to the account, with the actions to bind or unbind it. The
 * user, the server's configuration and the availability on this device together decide what is
 * offered.
 */
import { useAuthConfigStore } from '#transport/session/authConfigStore.ts';
import { useAuthStore } from '#transport/session/authStore.ts';
import { useAppleSignInAvailable } from '#transport/session/useNativeSignIn.ts';
import { AppleAccountActions } from '#transport/signin/account/AppleAccountActions.tsx';
import { useAppleBinding } from '#transport/signin/account/useAppleBinding.ts';
import { useTranslation } from '#ui/i18n/texts.ts';
import { KeyRoundIcon } from '#ui/icons/icons.ts';
import { SettingsRow } from '../SettingsRow.tsx';
import { canUnbindApple, isBound, isOffered } from './signInMethods.ts';

export function AppleRow() {
  const { t } = useTranslation();
  const user = useAuthStore((session) => session.user);
  const config = useAuthConfigStore((state) => state.config);
  const available = useAppleSignInAvailable();
  const bound = isBound(user, 'apple');
  // Binding needs both: sign-in that works here and a configuration that offers it.
  const canBind = available && isOffered(config, 'apple');
  const { appleBinding, startAppleBinding, unbindApple } = useAppleBinding(canBind);
  // A bound account keeps its row even where binding is impossible, so its state stays visible.
  // This return must come after all the hooks, since React needs the same hooks on every render.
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
