/*
 * Offers reportClientError as a method of an API object.
 */
import { reportClientError } from './reportClientError.ts';

export const coreApi = { reportClientError };
