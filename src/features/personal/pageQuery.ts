import { clamp } from '#base/clamp.ts';

/** Which page of a list to give. A page holds 100 items at most. */
export interface PageWanted {
  page_token?: string;
  limit?: number;
}

export const pageQuery = ({ page_token, limit = 20 }: PageWanted) => ({
  'page.limit': clamp(limit, 1, 100),
  'page.page_token': page_token,
});
