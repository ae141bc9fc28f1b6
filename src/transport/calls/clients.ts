import { createHttpClient, type HttpClient } from '#transport/http/httpClient.ts';
import { withSessionHandling } from '#transport/session/sessionPipeline.ts';

/** Sends requests of the signed-in session: adds token and language, refreshes the token, and retries. */
export const apiClient: HttpClient = withSessionHandling(createHttpClient(30_000));

/** Sends requests to the service without using or changing the session. Their timeout is short. */
export const bareClient: HttpClient = createHttpClient(5000);

/** Sends requests to full URLs outside the API, such as signed downloads. They contain no data of the session. */
export const plainHttpClient: HttpClient = createHttpClient(30_000, '');
