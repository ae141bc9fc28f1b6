import { t } from '#texts/texts.ts';

/**
 * A message as it stands beside a button that tries again, without asking for the same in words. "Wait a moment, then
 * please try again" stays whole: without its end it would say nothing.
 */
export function besideRetry(message: string): string {
  const request = t('common.pleaseRetry');
  const [before = '', after = ''] = message.split(request);
  const isByItself = request.startsWith('，') || /[.!?。]\s*$/.test(before);
  return isByItself && after.length < 2 ? before.trimEnd() + after : message;
}
