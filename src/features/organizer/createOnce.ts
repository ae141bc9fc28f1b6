import { randomUuid } from '#base/random.ts';
import { isRetryableError } from '#transport/failures/errors.ts';

/**
 * Makes one thing out of a form, however many attempts that takes. It may have been made although no answer came: what
 * was asked for is then asked for again, and changed to what the form says by now.
 */
export function createOnce<Form, Made>(
  make: (form: Form, key: string) => Promise<Made>,
  change: (made: Made, form: Form) => Promise<Made>,
): (form: Form) => Promise<Made> {
  const key = randomUuid();
  let unanswered: Form | undefined;
  return async (form) => {
    const asked = unanswered ?? form;
    unanswered = asked;
    const made = await make(asked, key).catch((failure: unknown) => {
      if (!isRetryableError(failure)) unanswered = undefined;
      throw failure;
    });
    return JSON.stringify(asked) === JSON.stringify(form) ? made : change(made, form);
  };
}
