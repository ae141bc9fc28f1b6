import { buildConfig } from '#base/buildConfig.ts';
import { isRecord } from '#base/isRecord.ts';

type Answer = 'desktop-info' | 'web-bundle-status';
type Order = 'web-bundle-apply' | 'web-bundle-ready';

/** Whether the desktop shell serves this page. The shell then also answers requests to `/__vorlane/`. */
export const isDesktopRuntime = (): boolean =>
  buildConfig.target === 'browser' && navigator.userAgent.includes('VorlaneDesktop/');

/** Sends a request to the shell. Returns undefined if the response isn't from the shell. */
export async function askDesktopRuntime(
  name: Answer,
): Promise<Record<string, unknown> | undefined> {
  const answer = await fetch(`/__vorlane/${name}`);
  const isJson = answer.headers.get('Content-Type')?.includes('application/json');
  const body: unknown = answer.ok && isJson ? await answer.json() : undefined;
  return isRecord(body) ? body : undefined;
}

export const orderDesktopRuntime = async (name: Order): Promise<boolean> =>
  (await fetch(`/__vorlane/${name}`, { method: 'POST' })).ok;
