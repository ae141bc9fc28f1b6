import { currentSessionGeneration } from '#transport/session/generation.ts';
import { isImpersonating } from '#transport/session/impersonation.ts';
import { accessTokenUserId, getAccessToken } from '#transport/session/tokens.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import {
  createUiExperienceDeduper,
  readUiExperienceAttributes,
  type UiExperienceReport,
} from './uiExperience.ts';

const settleTime = 300;
const checkInterval = 60_000;

/** The signed-in user in this session; nothing while that is not certain, or while somebody acts as the user. */
function currentAccount(): string | undefined {
  const { authed, bootstrapping, user } = useAuthStore.getState();
  const isCertain = authed && !bootstrapping && user && accessTokenUserId() === user.id;
  return isCertain && !isImpersonating() ? `${currentSessionGeneration()}:${user.id}` : undefined;
}

async function send(report: UiExperienceReport): Promise<void> {
  const { sendUiExperience } = await import('./uiExperienceEvent.ts');
  const token = getAccessToken();
  if (!token || report.account !== currentAccount()) throw new Error('Session changed');
  await sendUiExperience(report, token);
}

/** Tells the service now and then which look the signed-in user sees, while the page is in sight. Gives its end. */
export function installUiExperienceReporter(): () => void {
  const deduper = createUiExperienceDeduper(send);
  let settling: ReturnType<typeof setTimeout> | undefined;

  function check(): void {
    const account = currentAccount();
    if (!account) return deduper.reset();
    if (document.visibilityState !== 'visible') return deduper.suspend();
    const experience = readUiExperienceAttributes(document.documentElement.dataset);
    if (experience) deduper.observe(account, experience);
  }

  function checkSoon(): void {
    clearTimeout(settling);
    settling = setTimeout(check, settleTime);
  }

  function onVisibilityChange(): void {
    if (document.visibilityState !== 'visible') deduper.suspend();
    checkSoon();
  }

  const marks = new MutationObserver(checkSoon);
  marks.observe(document.documentElement, {
    attributeFilter: ['data-ui-version', 'data-ui2-theme', 'data-skin'],
  });
  const unsubscribe = useAuthStore.subscribe(checkSoon);
  const interval = setInterval(check, checkInterval);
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
