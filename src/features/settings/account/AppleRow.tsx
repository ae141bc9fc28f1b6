/*
 * Shows whether an Apple ID is bound to the account, with the actions that fit. The user, the auth
 * config and the abilities of the device together decide whether there is a row at all.
 */
import { useAuthConfigStore } from '#features/account/session/authConfigStore.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { useAppleSignInAvailable } from '#features/account/elsewhere/useNativeSignIn.ts';
import { AppleAccountActions } from '#features/account/signin/account/AppleAccountActions.tsx';
import { useAppleBinding } from '#features/account/signin/account/useAppleBinding.ts';
import { useTranslation } from '#texts/texts.ts';
import { KeyRoundIcon } from '#ui/icons/icons.ts';
import { SettingsRow } from '../SettingsRow.tsx';
import { canUnbindApple, isBound, isOffered } from './signInMethods.ts';

export function AppleRow() {
  const { t } = useTranslation();
  const user = useAuthStore((session) => session.user);
  const config = useAuthConfigStore((state) => state.config);
  const available = useAppleSignInAvailable();
  const bound = isBound(user, 'apple');
  const canBind = available && isOffered(config, 'apple');
  // Has to stay above the early return, because React needs the same hooks in the same order on
  // each render.
  const { appleBinding, startAppleBinding, unbindApple } = useAppleBinding(canBind);
  // A bound account keeps its row where binding is impossible: with bound true and available
  // false, canBind is false, yet the state is still shown.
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
