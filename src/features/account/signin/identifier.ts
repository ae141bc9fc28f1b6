import { plainIdentifier } from '#models/accounts/plainIdentifier.ts';

export const longestIdentifier = 320;
export const phoneDigits = 11;
export const codeDigits = 6;

/** Whether the user has typed an email address. The same field also accepts phone numbers. */
export const isEmailAddress = (identifier: string): boolean => identifier.includes('@');

/** Returns the digits of a phone number or code, without the country code +86. */
export const onlyDigits = (text: string, longest: number): string =>
  plainIdentifier(text).replaceAll(/\D/g, '').slice(0, longest);
