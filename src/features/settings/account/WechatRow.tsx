/*
 * Shows whether WeChat is bound to the signed-in account and, while it is not, offers a button
 * that starts the binding. The session store supplies the user, the config store what the service
 * offers, and the host checks what this device can do. The last two combine into one flag, which
 * goes to the binding hook and helps decide whether the row appears at all.
 */
import { useState } from 'react';
import { isPlainBrowserBuild } from '#hosts/facts.ts';
import { useAuthConfigStore } from '#features/account/session/authConfigStore.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { hasWechatAuthPlugin } from '#features/account/elsewhere/nativeSignIn.ts';
import { useWechatAuthAvailable } from '#features/account/elsewhere/useNativeSignIn.ts';
import { canUseWechatWebSignIn } from '#features/account/elsewhere/wechatStates.ts';
import { useWechatBinding } from '#features/account/signin/account/useWechatBinding.ts';
import { Button } from '#ui/base/Button.tsx';
import { useTranslation } from '#texts/texts.ts';
import { MessageCircleIcon } from '#ui/icons/icons.ts';
import { SettingsRow } from '../SettingsRow.tsx';
import { isBound, isOffered } from './signInMethods.ts';

export function WechatRow() {
  const { t } = useTranslation();
  const user = useAuthStore((session) => session.user);
  const config = useAuthConfigStore((state) => state.config);
  const nativeWorks = useWechatAuthAvailable();
  // The state initializer runs once, so this answer stays fixed while the row is mounted.
  const [webWorks] = useState(() => isPlainBrowserBuild() && canUseWechatWebSignIn());
  const bound = isBound(user, 'wechat');
  const canBind = (nativeWorks || webWorks) && isOffered(config, 'wechat');
  const { wechatBinding, startWechatBinding } = useWechatBinding(canBind);
  // A bound account keeps its row even where binding is impossible. The return stands after all
  // hooks, because React needs them in the same order on each render.
  if (!bound && !canBind) return null;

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
            onClick={startWechatBinding}
          >
            {t(wechatBinding ? waitingKey : 'settings.bindWechat')}
          </Button>
        )
      }
    />
  );
}
