import { getMobilePlugin } from '#hosts/mobile.ts';
import { isAbortError } from '#transport/failures/errors.ts';

interface SharedText {
  title: string;
  text: string;
}

const findControl = () => getMobilePlugin('AppControl', ['shareText']);

export const canSystemShare = (): boolean => findControl() !== undefined || 'share' in navigator;

/** Opens the share dialog of the operating system. Returns false if the user closes it without sharing. */
export async function systemShareText(shared: SharedText): Promise<boolean> {
  const control = findControl();
  if (control) return !(await control.shareText(shared))?.cancelled;
  try {
    await navigator.share(shared);
    return true;
  } catch (failure) {
    if (isAbortError(failure)) return false;
    throw failure;
  }
}
