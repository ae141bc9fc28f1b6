/** What scrolls a page, or a part of one that stands beside others. */
export const scrollRegions = '[data-scroll-region], .vl-u2-page, [data-profile-chat-scroll]';
