/** Selects the elements that scroll: a page, or one of several columns of a page. */
export const scrollRegions = '[data-scroll-region], .vl-u2-page, [data-profile-chat-scroll]';
