/** What both documents and the landing page tell alike. */
export const legalMeta = {
  contactEmail: import.meta.env.VITE_CONTACT_EMAIL as string,
  effectiveDate: '2026-12-31',
};
