import type { Page } from '@playwright/test';
import type { JourneyService } from './service.ts';

const answerAtWechat = (page: Page, answer: { code?: string }): Promise<unknown> =>
  page.context().route('https://open.weixin.qq.com/**', (route) => {
    const asked = new URL(route.request().url()).searchParams;
    const query = new URLSearchParams({ ...answer, state: asked.get('state')! });
    const location = `${asked.get('redirect_uri')}?${query}`;
    return route.fulfill({ status: 302, headers: { location } });
  });

/** Replaces WeChat's page. This person agrees at once. */
export const agreeAtWechat = (page: Page, person: string) => answerAtWechat(page, { code: person });

/** Replaces WeChat's page. The user refuses at once. */
export const refuseAtWechat = (page: Page) => answerAtWechat(page, {});

/** Links the WeChat account of this person to the sample account of Sam. */
export async function linkWechat(service: JourneyService, person: string): Promise<void> {
  const credential = { authorization_code: { code: person } };
  const { accessToken } = await service.newSession();
  await service.post('/auth/oauth/bind', { provider: 'wechat', credential }, accessToken);
}
