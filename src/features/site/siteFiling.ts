/** The public record of the site, which some countries want to be shown. Empty where there is none. */
export const siteFiling = {
  number: import.meta.env.VITE_SITE_FILING_NUMBER ?? '',
  url: import.meta.env.VITE_SITE_FILING_URL ?? '',
};
