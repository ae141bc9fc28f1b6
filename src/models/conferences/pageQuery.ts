/** The requested page of a list of conferences, sessions or broadcasts. */
export interface ConferencePageRequest {
  limit?: number;
  page_token?: string;
}

export const pageQuery = ({ limit, page_token }: ConferencePageRequest = {}) => ({
  'page.limit': limit,
  'page.page_token': page_token,
});
