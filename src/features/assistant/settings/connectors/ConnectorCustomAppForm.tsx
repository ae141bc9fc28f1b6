/*
 * Switches a connector between the official app and one that the organization has registered
 * itself. `custom_app` on the connector decides the view: if it is missing, a form asks for the id
 * and secret, otherwise the id in use appears with a button to return to the official app. Both
 * directions go through the shared `connectors` object, whose busy state also governs the buttons.
 */
import { useState } from 'react';
import { PasswordInput } from '#features/account/signin/PasswordInput.tsx';
import { useTranslation } from '#i18n/texts.ts';
import { errorCode, errorCommonCode } from '#transport/failures/errors.ts';
import { Button } from '#ui/base/Button.tsx';
import { ReadingDetails } from '#ui/common/ReadingDetails.tsx';
import { copyText } from '#ui/environment/copyText.ts';
import { Form, type ServerFieldError } from '#ui/form/Form.tsx';
import { TextField } from '#ui/form/TextField.tsx';
import { CopyIcon } from '#ui/icons/icons.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { connectorApi } from './api.ts';
import type { Connector } from './calls.ts';
import { connectorCallbackUrl } from './connection.ts';
import type { Connectors } from './useConnectors.ts';

interface ConnectorCustomAppFormProps {
  connector: Connector;
  /**
   * Shared by the connectors: `saving` tells that a change is running, and `busyProvider` tells
   * whose it is.
   */
  connectors: Connectors;
}

/** The permissions that a custom app needs for all features of the assistant. */
const requiredConnectorScopes = [
  'offline_access',
  'im:message.send_as_user',
  'im:chat:readonly',
  'docx:document',
  'docx:document.block:convert',
  'calendar:calendar',
];

/**
 * The literal types let each step form an exact text key.
 */
const steps = ['step1', 'step2', 'step3', 'step4', 'step5'] as const;

/**
 * Separates a refused id and secret, which the user can correct in the form, from other failures.
 * Either of the two kinds of error code is enough.
 */
const isRefusedPair = (failure: unknown): boolean =>
  errorCommonCode(failure) === 'COMMON_ERROR_CODE_VALIDATION_FAILED' ||
  errorCode(failure) === 'VALIDATION_FAILED';

/** Lets an organization use its own app at the provider. */
export function ConnectorCustomAppForm({ connector, connectors }: ConnectorCustomAppFormProps) {
  const { t } = useTranslation();
  if (!connector.custom_app)
    return (
      <ReadingDetails label={t('assistant.settings.connectors.customApp.summary')}>
        <AppFields connector={connector} connectors={connectors} />
      </ReadingDetails>
    );
  // Only the id is shown, never the secret.
  const { app_id: appId } = connector.custom_app;
  return (
    <div className="flex flex-wrap items-center gap-3">
      <p className="flex-1 wrap-anywhere">
        {t('assistant.settings.connectors.customApp.using', { appId })}
      </p>
      <Button
        variant="secondary"
        size="sm"
        disabled={connectors.saving}
        onClick={() => void connectors.clearCustomApp(connector)}
      >
        {t('assistant.settings.connectors.customApp.useOfficial')}
      </Button>
    </div>
  );
}

/**
 * Being a component of its own, it loses its state when the connector gets a custom app and the
 * other view takes over. The typed secret is then dropped, and a later return to the form starts
 * empty.
 */
function AppFields({ connector: { provider }, connectors }: ConnectorCustomAppFormProps) {
  const { t } = useTranslation();
  const show = useToast();
  const [appId, setAppId] = useState('');
  const [appSecret, setAppSecret] = useState('');
  // Holds errors from the check for empty fields as well as refusals by the service. `name` has to
  // match the `name` of an input below.
  const [refused, setRefused] = useState<ServerFieldError>();
  // The separator comes from the texts, so the list follows the punctuation of the language.
  const scopes = requiredConnectorScopes.join(t('assistant.settings.connectors.scopeSeparator'));
  const callbackUrl = connectorCallbackUrl(provider);

  // Resolves to true only if the service has stored the app. Empty fields, a refused pair and
  // other failures don't count as saved.
  async function save(): Promise<boolean> {
    // Gives the name of the first blank field, or false if both are filled. An id of two spaces
    // gives `appId` whatever the secret is, and the id `cli_a` with an empty secret gives
    // `appSecret`.
    const missing = (!appId.trim() && 'appId') || (!appSecret.trim() && 'appSecret');
    if (missing) {
      setRefused({ name: missing, reason: t('assistant.settings.required') });
      return false;
    }
    // Carries the result out of the callback. A refused pair is caught in there, so the callback
    // completes normally and its end alone doesn't prove that anything was stored.
    let isSaved = false;
    await connectors.change(
      provider,
      async () => {
        try {
          const { setConnectorCustomApp } = connectorApi;
          // Trims again, because the check above leaves the state as typed and pasted values often
          // bring spaces along.
          connectors.put(await setConnectorCustomApp(provider, appId.trim(), appSecret.trim()));
          show(t('assistant.settings.connectors.customApp.saved'), 'success');
          isSaved = true;
        } catch (failure) {
          // Other failures are passed on to `connectors.change`, which receives the general
          // failure text for them.
          if (!isRefusedPair(failure)) throw failure;
          const reason = t('assistant.settings.connectors.customApp.invalid');
          // The error codes don't tell which of the two values is wrong, so a mistyped id is
          // reported at the secret as well.
          setRefused({ name: 'appSecret', reason });
        }
      },
      t('assistant.settings.connectors.customApp.saveFailed'),
    );
    return isSaved;
  }

  // Copying can fail, for example if the browser denies access to the clipboard. The address also
  // stands in the form as text, so it can still be copied by hand.
  async function copyAddress(): Promise<void> {
    try {
      await copyText(callbackUrl);
      show(t('assistant.settings.connectors.customApp.copied'), 'success');
    } catch {
      show(t('assistant.settings.connectors.customApp.copyFailed'), 'error');
    }
  }

  // The submit button distinguishes whose change is running: it shows progress for this provider,
  // and is disabled while a change for another provider is being saved.
  return (
    <Form className="grid gap-4" refused={refused} onSubmit={save}>
      <p className="text-muted">{t('assistant.settings.connectors.customApp.intro')}</p>
      <ol className="grid list-decimal gap-1 pl-5 text-muted">
        {steps.map((step) => (
          <li key={step} className="wrap-anywhere">
            {t(`assistant.settings.connectors.customApp.${step}`, { scopes })}
          </li>
        ))}
      </ol>
      <div className="grid gap-1.5">
        <span className="vl-label">{t('assistant.settings.connectors.customApp.redirectUrl')}</span>
        <div className="flex items-center gap-2">
          <code className="min-w-0 flex-1 text-xs wrap-anywhere">{callbackUrl}</code>
          <Button variant="secondary" size="sm" onClick={copyAddress}>
            <CopyIcon size={14} />
            {t('assistant.settings.connectors.customApp.copy')}
          </Button>
        </div>
      </div>
      <TextField
        name="appId"
        label={t('assistant.settings.connectors.customApp.appId')}
        placeholder="cli_xxxxxxxxxxxxxxxx"
        maxLength={64}
        spellCheck={false}
        autoCapitalize="none"
        autoComplete="off"
        value={appId}
        onChange={({ target }) => setAppId(target.value)}
      />
      <div className="grid gap-1">
        <PasswordInput
          name="appSecret"
          label={t('assistant.settings.connectors.customApp.appSecret')}
          maxLength={256}
          autoComplete="new-password"
          value={appSecret}
          onChange={({ target }) => setAppSecret(target.value)}
        />
        <p className="text-xs text-muted">
          {t('assistant.settings.connectors.customApp.secretHint')}
        </p>
      </div>
      <Button
        type="submit"
        className="justify-self-start"
        disabled={connectors.saving && connectors.busyProvider !== provider}
        loading={connectors.busyProvider === provider}
      >
        {t('assistant.settings.connectors.customApp.save')}
      </Button>
    </Form>
  );
}
