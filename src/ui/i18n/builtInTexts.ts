import common from '#locales/zh/common.json';
import errors from '#locales/zh/errors.json';
import login from '#locales/zh/login.json';

/** What can be read before any table has arrived: failures, and the way in. */
export const builtInTexts = { common, errors, login };
