import common from '#locales/zh/common.json';

/** What must be readable before any table has arrived, and when none ever does. */
export const builtInTexts = { common };
