import { createHttpClient, type HttpClient } from '#transport/http/httpClient.ts';
import { withSessionHandling } from '#transport/session/sessionPipeline.ts';

/** Calls of the signed-in session: token, language, refresh and repeat are its business. */
export const apiClient: HttpClient = withSessionHandling(createHttpClient(30_000));

/** Calls to the service that must not touch the session, and that nobody waits for long. */
export const bareClient: HttpClient = createHttpClient(5000);

/** Complete addresses outside the API, such as signed downloads. They get nothing of the session. */
export const plainHttpClient: HttpClient = createHttpClient(30_000, '');
