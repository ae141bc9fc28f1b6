import { useEffect, useState } from 'react';
import { useAuthConfigStore } from '#features/account/session/authConfigStore.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import type { ContactMode } from '#features/account/signin/account/bindContact.ts';
import { BindContactSheet } from '#features/account/signin/account/BindContactSheet.tsx';
import { Button } from '#ui/base/Button.tsx';
import { useTranslation } from '#texts/texts.ts';
import { useKeptFresh } from '#ui/environment/keepFresh.ts';
import { MailIcon, PhoneIcon } from '#ui/icons/icons.ts';
import { PageSection } from '#ui/page/PageSection.tsx';
import { accountApi } from '#features/account/api.ts';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { SettingsCard } from '../SettingsCard.tsx';
import { SettingsRow } from '../SettingsRow.tsx';
import { AppleRow } from './AppleRow.tsx';
import { PasswordRow } from './PasswordRow.tsx';
import { isBound, isOffered } from './signInMethods.ts';
import { WechatRow } from './WechatRow.tsx';

/** Whether the account has a password. */
const usePasswordConfigured = () =>
  useLoaded(
    useAuthStore(({ user }) => user?.id),
    async () => (await accountApi.getPasswordStatus()).configured,
  );

const contacts = [
  { mode: 'phone', icon: PhoneIcon, labelKey: 'settings.phone', bindKey: 'settings.bindPhone' },
  { mode: 'email', icon: MailIcon, labelKey: 'settings.email', bindKey: 'settings.bindEmail' },
] as const;

/** The ways in which the user can sign in, and how to add others. */
export function SignInSection() {
  const { t } = useTranslation();
  const { user, loadMe } = useAuthStore();
  const config = useAuthConfigStore((state) => state.config);
  const passwordConfigured = usePasswordConfigured();
  const [binding, setBinding] = useState<ContactMode>();
  // The page may have stood for days, while another device added a way.
  useEffect(() => void loadMe(), [loadMe]);
  useKeptFresh(passwordConfigured.refresh);

  return (
    <PageSection title={t('settings.loginSecurity')}>
      <SettingsCard>
        {contacts.map(({ mode, icon, labelKey, bindKey }) => {
          const contact = isBound(user, mode) && user?.[mode];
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
      <BindContactSheet
        mode={binding}
        passwordConfigured={passwordConfigured.value === true}
        onPasswordConfigured={() => passwordConfigured.replace(true)}
        onClose={() => setBinding(undefined)}
      />
    </PageSection>
  );
}
