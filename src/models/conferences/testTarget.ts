/** The conference session that tests record. */
export const testTarget = {
  conference_id: 1,
  conference_slug: 'days',
  conference_name: 'Days',
  session_id: 2,
  session_title: 'Opening',
};
