/*
 * Collects a contact, a one-time code and sometimes a first password, and binds the contact to the
 * account. useBindingCode sends the code and keeps the verification that belongs to it, which bind
 * passes on along with the typed values. An email needs a verification for exactly this address,
 * while a phone number goes with the code alone.
 */
import { useState } from 'react';
import { useAuthStore } from '#features/account/session/authStore.ts';
import type { TextKey } from '#i18n/keys.ts';
import { useTranslation } from '#i18n/texts.ts';
import { plainIdentifier } from '#models/accounts/plainIdentifier.ts';
import { Form, type ServerFieldError } from '#ui/form/Form.tsx';
import { TextField } from '#ui/form/TextField.tsx';
import { SheetActions } from '#ui/sheet/SheetActions.tsx';
import type { useSaving } from '#ui/toast/useSaving.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { CodeInput } from '../CodeInput.tsx';
import { PasswordInput } from '../PasswordInput.tsx';
import { bindContact, type ContactMode, sentVerification } from './bindContact.ts';
import { bindingRefusal } from './bindingFailure.ts';
import { useBindingCode } from './useBindingCode.ts';

interface BindContactFormProps extends ReturnType<typeof useSaving> {
  mode: ContactMode;
  passwordConfigured: boolean;
  onPasswordConfigured: () => void;
  onClose: () => void;
}

/**
 * Form that binds an email address or phone number. Mounted only while its sheet is open, so that closing the sheet
 * discards the typed text.
 */
export function BindContactForm({
  mode,
  passwordConfigured,
  onPasswordConfigured,
  saving,
  save,
  onClose,
}: BindContactFormProps) {
  const { t } = useTranslation();
  const showToast = useToast();
  const user = useAuthStore((session) => session.user);
  const byEmail = mode === 'email';
  const [typedContact, setContact] = useState('');
  const [code, setCode] = useState('');
  const [password, setPassword] = useState('');
  const [refused, setRefused] = useState<ServerFieldError>();

  // The field shows typedContact as it was typed. Sending, comparing and binding use the form that
  // plainIdentifier returns.
  const contact = plainIdentifier(typedContact);
  const { verification, sending, secondsLeft, sendCode } = useBindingCode(mode, contact);
  // The comparison turns a missing user into false, so without a user no Apple link is assumed.
  const hasApple = user?.auth_bindings.some(({ provider }) => provider === 'apple') === true;
  // Only an email can ask for a password, and only if the account has neither a password nor an
  // Apple link. With Apple linked and no password, the field stays hidden.
  const needsPassword = byEmail && !passwordConfigured && !hasApple;
  // If a code was sent to one address and the user then types another, the contacts differ and
  // binding is blocked until the new address has its own verification.
  const isVerified = verification.contact === contact && verification.id !== '';
  const canBind =
    contact !== '' &&
    code !== '' &&
    (!byEmail || isVerified) &&
    (!needsPassword || password.length >= 8);

  const changeContact = (typed: string) => {
    setContact(typed);
    // An email code belongs to the address it was sent to, so any edit discards it. In phone mode
    // the typed code is kept.
    if (byEmail) setCode('');
  };

  async function bind(): Promise<boolean> {
    if (!canBind) return false;
    // A password typed while the field was visible isn't sent if the field is no longer needed.
    const chosenPassword = needsPassword ? password : '';
    const binding = { contact, code, password: chosenPassword, verificationId: verification.id };
    const bound = await save(
      () => bindContact(mode, binding),
      (failure) => {
        // The refusal serves twice: the state passes it to the form, and its reason is returned to
        // save.
        const refusal = bindingRefusal(failure, 'login.codeWrong');
        setRefused(refusal);
        return refusal.reason;
      },
    );
    if (!bound) return false;
    // Removed only after a successful binding, so a failed attempt can be repeated with the same
    // verification.
    if (byEmail) sentVerification().remove();
    if (needsPassword) onPasswordConfigured();
    showToast(t(byEmail ? 'settings.emailBoundToast' : 'settings.phoneBoundToast'), 'success');
    onClose();
    return true;
  }

  return (
    <Form className="grid gap-4" refused={refused} onSubmit={bind}>
      {byEmail && <p className="text-muted">{t(emailHint(hasApple, passwordConfigured))}</p>}
      <TextField
        label={t(byEmail ? 'login.emailLabel' : 'login.phone')}
        placeholder={t(byEmail ? 'login.emailLabel' : 'login.phonePlaceholder')}
        type={byEmail ? 'email' : 'tel'}
        autoComplete={byEmail ? 'email' : 'tel'}
        name="contact"
        data-autofocus
        value={typedContact}
        onChange={(event) => changeContact(event.target.value)}
      />
      <CodeInput
        value={code}
        onChange={setCode}
        sending={sending}
        secondsLeft={secondsLeft}
        disabled={contact === ''}
        onSend={() => void sendCode()}
      />
      {needsPassword && (
        <PasswordInput
          label={t('login.password')}
          placeholder={t('login.passwordPlaceholder')}
          autoComplete="new-password"
          minLength={8}
          value={password}
          onChange={(event) => setPassword(event.target.value)}
        />
      )}
      <SheetActions busy={saving} disabled={!canBind} onCancel={onClose}>
        {t('settings.bindConfirm')}
      </SheetActions>
    </Form>
  );
}

function emailHint(hasApple: boolean, passwordConfigured: boolean): TextKey {
  // Apple is checked first, so an account with both an Apple link and a password gets the Apple
  // hint.
  if (hasApple) return 'appleSignIn.emailHint';
  return passwordConfigured ? 'settings.bindEmailExistingPasswordHint' : 'settings.bindEmailHint';
}
