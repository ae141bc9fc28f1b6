/*
 * Sends drag events made by script through elements of the page and reads from `defaultPrevented`
 * whether the listeners refused them.
 */
import { expect, test } from 'vitest';
import { refuseStrayFiles } from './refuseStrayFiles.ts';

test('keeps the browser from opening a file that is dropped outside a drop target', () => {
  refuseStrayFiles();
  const dataTransfer = new DataTransfer();
  dataTransfer.items.add(new File(['plan'], 'plan.txt'));
  // The place has to be in the document while the event is sent, because the listeners sit on the
  // window and hear it only when it bubbles up.
  const isRefused = (type: string, place: HTMLElement, data = dataTransfer) => {
    document.body.append(place);
    const event = new DragEvent(type, { dataTransfer: data, bubbles: true, cancelable: true });
    place.dispatchEvent(event);
    place.remove();
    return event.defaultPrevented;
  };
  const chooser = Object.assign(document.createElement('input'), { type: 'file' });
  expect(isRefused('dragover', document.createElement('p'))).toBe(true);
  expect(isRefused('drop', document.createElement('p'))).toBe(true);
  expect(isRefused('drop', chooser)).toBe(false);
  // Text may be dragged into a text field.
  expect(isRefused('drop', document.createElement('textarea'), new DataTransfer())).toBe(false);
});
