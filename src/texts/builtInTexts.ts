import common from '#locales/zh/common.json';
import errors from '#locales/zh/errors.json';
import login from '#locales/zh/login.json';
import recorder from '#locales/zh/recorder.json';

/** What is there before any table has arrived: failures, the way in, and the words by which old titles are known. */
export const builtInTexts = { common, errors, login, recorder };
