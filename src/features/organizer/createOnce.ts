import { isSameJson } from '#base/isSameJson.ts';
import { randomUuid } from '#base/random.ts';
import { isRetryableError } from '#transport/failures/errors.ts';

/**
 * Returns a function that creates an object from a form. After a failure, it can be called again without creating a
 * second object.
 */
export function createOnce<Form, Made>(
  make: (form: Form, key: string) => Promise<Made>,
  change: (made: Made, form: Form) => Promise<Made>,
): (form: Form) => Promise<Made> {
  const key = randomUuid();
  let unanswered: Form | undefined;
  return async (form) => {
    const sent = unanswered ?? form;
    unanswered = sent;
    const made = await make(sent, key).catch((failure: unknown) => {
      if (!isRetryableError(failure)) unanswered = undefined;
      throw failure;
    });
    return isSameJson(sent, form) ? made : change(made, form);
  };
}
