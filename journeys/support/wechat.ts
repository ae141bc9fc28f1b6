import type { Page } from '@playwright/test';

const answerAtWechat = (page: Page, answer: { code?: string }): Promise<unknown> =>
  page.context().route('https://open.weixin.qq.com/**', (route) => {
    const asked = new URL(route.request().url()).searchParams;
    const query = new URLSearchParams({ ...answer, state: asked.get('state')! });
    const location = `${asked.get('redirect_uri')}?${query}`;
    return route.fulfill({ status: 302, headers: { location } });
  });

/** Stands in for WeChat's page, on which this person agrees at once. */
export const agreeAtWechat = (page: Page, person: string) => answerAtWechat(page, { code: person });

/** Stands in for WeChat's page, on which somebody refuses. */
export const refuseAtWechat = (page: Page) => answerAtWechat(page, {});
