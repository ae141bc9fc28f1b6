/** Facts that appear in both legal documents and on the landing page. */
export const legalMeta = {
  contactEmail: import.meta.env.VITE_CONTACT_EMAIL as string,
  effectiveDate: '2026-12-31',
};
