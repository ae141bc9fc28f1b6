/** The registration number of the website, which some countries require on public pages. Empty if there is none. */
export const siteFiling = {
  number: import.meta.env.VITE_SITE_FILING_NUMBER ?? '',
  url: import.meta.env.VITE_SITE_FILING_URL ?? '',
};
