import { isRecord } from '#base/isRecord.ts';
import { isSecureAddress } from '#base/secureAddress.ts';

/** The address to which the service wants a file to be sent, and the form fields to send with the file. */
export interface FormUploadTicket {
  uploadURL: string;
  method: string;
  formFields: Record<string, string>;
}

/** Returns why a ticket is invalid, or undefined if it is valid. */
export function validateUploadTicket(ticket: unknown): string | undefined {
  if (!isRecord(ticket)) return 'upload ticket is missing';
  if (String(ticket.method).toUpperCase() !== 'POST') return 'upload ticket method must be POST';

  let url: URL;
  try {
    url = new URL(String(ticket.uploadURL));
  } catch {
    return 'upload ticket url is malformed';
  }
  if (!isSecureAddress(url) || url.username || url.password)
    return 'upload ticket url must be a plain https url';

  const fields = ticket.formFields;
  if (!isRecord(fields)) return 'upload ticket fields are missing';
  const contentType = fields['Content-Type'];
  if (typeof contentType !== 'string' || contentType.trim() === '')
    return 'upload ticket Content-Type is missing';
  if (Object.entries(fields).some(([name, value]) => name === '' || typeof value !== 'string'))
    return 'upload ticket fields are malformed';
  if (Object.keys(fields).some((name) => name.toLowerCase() === 'file'))
    return 'upload ticket must not carry a file field';
  return undefined;
}
