import { untilIdle } from '#base/whenIdle.ts';
import { currentSessionGeneration } from '#transport/session/generation.ts';
import { isImpersonating } from '#transport/session/impersonation.ts';
import { accessTokenUserId, getAccessToken } from '#transport/session/tokens.ts';
import {
  createUiExperienceDeduper,
  readUiExperienceAttributes,
  type UiExperienceReport,
} from './uiExperience.ts';

const settleTimeMs = 300;
const checkIntervalMs = 60_000;

/** The signed-in user, and a way to follow changes. */
export interface SignedInUser {
  /** Returns undefined while the user isn't known for certain. */
  id(): number | undefined;
  subscribe(listener: () => void): () => void;
}

/**
 * Reports from time to time which theme the signed-in user sees, while the page is visible. Returns a function that
 * stops this.
 */
export function installUiExperienceReporter(user: SignedInUser): () => void {
  /** Returns a key for the current session and its user. Returns undefined during an impersonation. */
  function currentAccount(): string | undefined {
    const id = user.id();
    const isCertain = id !== undefined && accessTokenUserId() === id && !isImpersonating();
    return isCertain ? `${currentSessionGeneration()}:${id}` : undefined;
  }

  async function send(report: UiExperienceReport): Promise<void> {
    await untilIdle();
    const { sendUiExperience } = await import('./uiExperienceEvent.ts');
    const token = getAccessToken();
    if (!token || report.account !== currentAccount()) throw new Error('Session changed');
    await sendUiExperience(report, token);
  }

  const deduper = createUiExperienceDeduper(send);
  let settling: ReturnType<typeof setTimeout> | undefined;

  function check(): void {
    const account = currentAccount();
    if (!account) return deduper.reset();
    // When the page becomes visible again, its theme is reported again.
    if (document.visibilityState !== 'visible') return deduper.forgetReported();
    const experience = readUiExperienceAttributes(document.documentElement.dataset);
    if (experience && navigator.onLine) deduper.observe(account, experience);
  }

  function checkSoon(): void {
    clearTimeout(settling);
    settling = setTimeout(check, settleTimeMs);
  }

  function onVisibilityChange(): void {
    if (document.visibilityState !== 'visible') deduper.forgetReported();
    checkSoon();
  }

  const marks = new MutationObserver(checkSoon);
  marks.observe(document.documentElement, {
    attributeFilter: ['data-ui-version', 'data-ui2-theme', 'data-skin'],
  });
  const unsubscribe = user.subscribe(checkSoon);
  const interval = setInterval(check, checkIntervalMs);
  window.addEventListener('online', checkSoon);
  document.addEventListener('visibilitychange', onVisibilityChange);
  checkSoon();

  return () => {
    clearTimeout(settling);
    clearInterval(interval);
    marks.disconnect();
    unsubscribe();
    window.removeEventListener('online', checkSoon);
    document.removeEventListener('visibilitychange', onVisibilityChange);
    deduper.reset();
  };
}
