import type { Page } from '@playwright/test';

/** Stands in for WeChat's page, on which this person agrees at once. */
export const agreeAtWechat = (page: Page, person: string): Promise<unknown> =>
  page.context().route('https://open.weixin.qq.com/**', (route) => {
    const asked = new URL(route.request().url()).searchParams;
    const answer = new URLSearchParams({ code: person, state: asked.get('state')! });
    const location = `${asked.get('redirect_uri')}?${answer}`;
    return route.fulfill({ status: 302, headers: { location } });
  });
