import { expect, test } from 'vitest';
import { validateUploadTicket } from './uploadTicket.ts';

const ticket = {
  uploadURL: 'https://files.example/put',
  method: 'post',
  formFields: { 'Content-Type': 'audio/webm', policy: 'p' },
};
const fields = (more: object) => ({ ...ticket, formFields: { ...ticket.formFields, ...more } });

test.each([
  [ticket, undefined],
  [null, 'upload ticket is missing'],
  [{ ...ticket, method: 'PUT' }, 'upload ticket method must be POST'],
  [{ ...ticket, uploadURL: '/put' }, 'upload ticket url is malformed'],
  [{ ...ticket, uploadURL: 'http://files.example' }, 'upload ticket url must be a plain https url'],
  [
    { ...ticket, uploadURL: 'https://me@files.example' },
    'upload ticket url must be a plain https url',
  ],
  [{ ...ticket, formFields: [] }, 'upload ticket fields are missing'],
  [fields({ 'Content-Type': ' ' }), 'upload ticket Content-Type is missing'],
  [fields({ size: 4 }), 'upload ticket fields are malformed'],
  [fields({ FILE: 'x' }), 'upload ticket must not carry a file field'],
])('%o has the fault: %s', (given, message) => {
  expect(validateUploadTicket(given)).toBe(message);
});
