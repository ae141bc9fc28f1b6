import { clamp } from '#base/clamp.ts';

/** The page of a list to load, with at most 100 items. */
export interface PageWanted {
  page_token?: string;
  limit?: number;
}

export const pageQuery = ({ page_token, limit = 20 }: PageWanted) => ({
  'page.limit': clamp(limit, 1, 100),
  'page.page_token': page_token,
});
