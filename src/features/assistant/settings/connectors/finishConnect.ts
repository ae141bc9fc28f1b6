/*
 * Handles the provider's redirect back to the application. It sorts out errors in the query first,
 * then sends the code and state to the service, and returns either a page to open with a success
 * message or a failure text. Failures of the call are returned too, not thrown, so the caller has
 * one result type to handle.
 */
import { truncate } from '#base/truncate.ts';
import { t } from '#i18n/texts.ts';
import { errorCode, errorCommonCode } from '#transport/failures/errors.ts';
import { connectorApi } from './api.ts';
import { accountText, safeReturnPath } from './connection.ts';

/** The result of connecting a service: the page to open next, or the reason for the failure. */
export type ConnectOutcome =
  | { returnPath: string; message: string }
  | { failure: string; hint?: string };

/** The maximum length of a provider's error message on the page. */
const longestError = 64;

/**
 * Tests the specific connector codes before the common permission code, so that a failure carrying
 * both gets the more precise text.
 */
function failureText(failure: unknown): string {
  const code = errorCode(failure);
  if (code === 'CONNECTOR_UNAVAILABLE')
    return t('assistant.settings.connectors.callback.unavailable');
  if (code === 'CONNECTOR_APP_NOT_INSTALLED')
    return t('assistant.settings.connectors.callback.appNotInstalled');
  if (errorCommonCode(failure) === 'COMMON_ERROR_CODE_PERMISSION_DENIED')
    return t('assistant.settings.connectors.callback.expired');
  return t('assistant.settings.connectors.callback.failed');
}

/** Finishes connecting a service with the URL query that the provider has added. */
export async function finishConnect(
  provider: string | undefined,
  query: URLSearchParams,
): Promise<ConnectOutcome> {
  // Also narrows the route parameter from any string to a provider that `completeConnect` accepts.
  if (provider !== 'feishu') return { failure: t('assistant.settings.connectors.callback.failed') };
  const error = query.get('error');
  if (error === 'access_denied')
    return { failure: t('assistant.settings.connectors.callback.denied') };
  // The error text comes from the URL and can have any length, so it is shortened before it is
  // shown.
  if (error)
    return {
      failure: t('assistant.settings.connectors.callback.providerError', {
        error: truncate(error, longestError),
      }),
      hint: t('assistant.settings.connectors.callback.installHint'),
    };
  // Both values are needed to complete the connection, so an absent or empty one ends here without
  // a call to the service.
  const code = query.get('code');
  const state = query.get('state');
  if (!code || !state) return { failure: t('assistant.settings.connectors.callback.invalid') };
  try {
    const { connector, return_path } = await connectorApi.completeConnect(provider, code, state);
    const account = accountText(connector);
    return {
      returnPath: safeReturnPath(return_path),
      message: account
        ? t('assistant.settings.connectors.callback.successAs', { account })
        : t('assistant.settings.connectors.callback.success'),
    };
  } catch (failure) {
    return { failure: failureText(failure) };
  }
}
