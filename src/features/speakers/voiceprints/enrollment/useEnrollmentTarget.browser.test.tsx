/*
 * Checks in a browser that a chosen voiceprint doesn't outlive the component that uses the hook.
 */
import '#base/testing/service.ts';
import { expect, test } from 'vitest';
import { renderElement, undraw } from '#base/testing/renderElement.ts';
import { useEnrollmentTarget } from './useEnrollmentTarget.ts';

test('forgets the chosen voiceprint when the recorder is closed', async () => {
  let target!: ReturnType<typeof useEnrollmentTarget>;
  function Enrollment() {
    target = useEnrollmentTarget('recording', true);
    return null;
  }
  renderElement(<Enrollment />);
  target.choose('7');
  await expect.poll(() => target.isChosen).toBe(true);
  // Unmounting runs the hook's cleanup, which removes the stored id. Otherwise the second mount
  // would read "7" again.
  undraw();
  renderElement(<Enrollment />);
  expect(target.isChosen).toBe(false);
});
