/** Which page of a list to give. A page holds 100 items at most. */
export interface PageWanted {
  page_token?: string;
  limit?: number;
}

export const pageQuery = ({ page_token, limit = 20 }: PageWanted) => ({
  'page.limit': Math.min(100, Math.max(1, limit)),
  'page.page_token': page_token,
});
