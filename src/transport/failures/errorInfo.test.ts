/*
 * Checks how a failure becomes a text for the user, a kind and diagnostics. The failures are plain
 * objects or errors that go through the real functions for kinds and texts, so a change to a
 * pattern or to the order of the checks shows up here. The language is shared state, which decides
 * whether a Chinese text of the service may appear.
 */
import { afterEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { describeApiError, toErrorInfo, toStepErrorInfo } from './errorInfo.ts';
import type { TextKey } from '#i18n/keys.ts';
import { t } from '#i18n/texts.ts';
import type { LanguageCode } from '#i18n/supportedLanguages.ts';
import { shownTexts } from '#i18n/tables.ts';
import { HttpFailure } from '#transport/http/httpFailure.ts';

const speak = (language: LanguageCode) => shownTexts.setState({ language });
// A case that switches the language would otherwise change the results of later cases, because
// Chinese service texts are shown only while the language is Chinese.
afterEach(() => speak('zh'));

/**
 * The functions in `errors.ts` read only the `response` property here, so a failed request needs
 * no real `HttpFailure`.
 */
const answered = (status: number | undefined, data?: object) => ({ response: { status, data } });
const commonCode = (name: string) => ({ commonCode: `COMMON_ERROR_CODE_${name}` });

describe('the text for the user', () => {
  test('after too many requests, names the time of the next attempt if it is more than a minute away', () => {
    vi.useFakeTimers({ now: new Date(2026, 0, 1, 12) });
    onTestFinished(() => void vi.useRealTimers());
    const after = (milliseconds: number) =>
      toErrorInfo(answered(429, { retry: { retryable: true, delay: { milliseconds } } })).message;
    // The delay of 10 minutes leads from 12:00 to 12:10, and `rateLimitText` adds one more minute.
    // The text leaves out the seconds, so without that minute it could name a time that is too
    // early.
    expect(after(600_000)).toBe(t('errors.api.rateLimitedUntil', { time: '12:11' }));
    // 5 seconds are below the limit of one minute, so the text names no time.
    expect(after(5000)).toBe(t('errors.api.rateLimited'));
  });

  const serviceText = '名称已被占用';
  // The columns are the case, the failure, the caller's text, the expected text or its key, and
  // the expected kind. For example, "upstream said no" with status 400 gives "unavailable",
  // because the wording of the message is tried before the status. The exceeded quota hides its
  // Chinese text because the status is 500; below 500 that text could be shown.
  test.each<[string, unknown, string | undefined, string, string | undefined]>([
    ['a status', answered(404), undefined, 'errors.api.notFound', 'notFound'],
    ['a status, with a text of the caller', answered(404), 'no file', 'no file', 'notFound'],
    [
      'a kind that always has our own text',
      answered(503, { message: 'busy' }),
      'no file',
      'errors.api.unavailable',
      'unavailable',
    ],
    [
      'a Chinese text of the service',
      answered(409, { message: serviceText }),
      'no',
      serviceText,
      'conflict',
    ],
    [
      'a technical text',
      answered(400, { message: `rpc error: ${serviceText}` }),
      undefined,
      'errors.api.invalid',
      'invalid',
    ],
    [
      'a message field path',
      answered(400, { message: `LoginRequest.email ${serviceText}` }),
      undefined,
      'errors.api.invalid',
      'invalid',
    ],
    [
      'a common code before a category',
      answered(400, { ...commonCode('NOT_FOUND'), category: 'ERROR_CATEGORY_CONFLICT' }),
      undefined,
      'errors.api.notFound',
      'notFound',
    ],
    [
      'a category before the message',
      answered(400, { category: 'ERROR_CATEGORY_CONFLICT', message: 'not found' }),
      undefined,
      'errors.api.conflict',
      'conflict',
    ],
    [
      'the message before the status',
      answered(400, { error: 'upstream said no' }),
      undefined,
      'errors.api.unavailable',
      'unavailable',
    ],
    [
      'an exceeded quota',
      answered(500, { code: 'QUOTA_EXCEEDED', message: serviceText }),
      undefined,
      'errors.api.quota',
      'quota',
    ],
    ['an unexpected status', answered(302), undefined, 'errors.api.server', 'internal'],
    ['no network', new Error('Network Error'), 'no file', 'common.networkError', 'network'],
    [
      'no network, with the message of a mobile shell',
      new HttpFailure('Unable to resolve host "vorlane"', 'ERR_NETWORK'),
      undefined,
      'common.networkError',
      'network',
    ],
    [
      'a call whose module was removed',
      new TypeError('Failed to fetch dynamically imported module: /assets/signIn.js'),
      'no file',
      'errors.api.missingModule',
      'missingModule',
    ],
    ['a timeout', new Error('timed out'), undefined, 'errors.api.timeout', 'timeout'],
    ['a timeout, with a text of the caller', new Error('timed out'), 'late', 'late', 'timeout'],
    [
      'an error of this client',
      new Error('Session changed'),
      undefined,
      'Session changed',
      undefined,
    ],
    ['an undefined error', undefined, undefined, 'errors.api.generic', undefined],
  ])('%s', (_, failure, fallback, message, kind) => {
    // `t` is also called with literal texts such as "no file", so these cases need it to return a
    // text that isn't a key unchanged.
    expect(toErrorInfo(failure, fallback)).toMatchObject({ message: t(message as TextKey), kind });
  });

  test("reports a module that can't load as a network error while the device is offline", () => {
    // While offline, `needsReload` must not claim this failure, or it would be reported as a
    // removed module before the network check is reached.
    vi.stubGlobal('navigator', { onLine: false });
    onTestFinished(() => void vi.unstubAllGlobals());
    const failure = new Error('Unable to preload CSS for /assets/signIn.css');
    expect(toErrorInfo(failure)).toMatchObject({
      message: t('common.networkError'),
      kind: 'network',
    });
  });

  test('shows Chinese texts of the service only to Chinese readers', () => {
    speak('en');
    const failure = answered(409, { message: serviceText });
    // The service text is rejected for an English reader and there is no text of the caller, so
    // status 409 decides.
    expect(toErrorInfo(failure).message).toBe(t('errors.api.conflict'));
  });

  // A step has no status or code, so the wording alone decides. "audio not found" matches a
  // pattern, but still gets the general text about a failed step, just like "boom", which matches
  // none.
  test.each([
    ['转写失败', '转写失败'],
    ['request timed out', 'errors.api.stepTimeout'],
    ['audio not found', 'errors.api.stepFailed'],
    ['boom', 'errors.api.stepFailed'],
    ['Failed to fetch', 'common.networkError'],
    ['too many requests', 'errors.api.rateLimited'],
  ])('shows the step error "%s" as "%s"', (message, shown) => {
    expect(toStepErrorInfo(message).message).toBe(t(shown as TextKey));
  });
});

test('the diagnostics have one line for each known detail', () => {
  const body = { code: 'RATE_LIMITED', message: 'slow down', traceId: ' a1b2 ' };
  // Details without a value get no line, here the common code, the category, the cause and the
  // page. The spaces around the trace id are removed.
  expect(describeApiError(answered(429, body))).toMatch(
    /^status: 429\ncode: RATE_LIMITED\nmessage: slow down\ntrace_id: a1b2\ntime: .+Z$/,
  );
  // Without a message of the service, the name and the message of the error itself are used.
  expect(describeApiError(new TypeError('no'))).toMatch(/^message: TypeError: no\ntime: /);
});
