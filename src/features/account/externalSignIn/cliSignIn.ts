/** Request of a command-line tool on this device to sign in as the user. */
export interface CliLoginRequest {
  /** Hash of a secret that only the tool knows. Without the secret, no other program can use the ticket. */
  codeChallenge: string;
  state: string;
  /** Port on which the tool waits for the response. */
  port: string;
}

const isPort = (port: string): boolean => /^[1-9]\d{0,4}$/.test(port) && Number(port) < 65_536;

/**
 * Returns the address at which the tool receives the response. The host is fixed, so that the response never leaves
 * this device.
 */
function callbackUrl(port: string, answer: Record<string, string | null>): string | undefined {
  if (!isPort(port)) return undefined;
  const url = new URL(`http://127.0.0.1:${port}/callback`);
  for (const [name, value] of Object.entries(answer)) if (value) url.searchParams.set(name, value);
  return url.href;
}

/** Reads the request from the URL query. Returns undefined if a parameter is missing or malformed. */
export function parseCliLoginRequest(query: URLSearchParams): CliLoginRequest | undefined {
  const codeChallenge = query.get('code_challenge') ?? '';
  const state = query.get('state') ?? '';
  const port = query.get('port') ?? '';
  const isComplete = /^[\w-]{43}$/.test(codeChallenge) && state !== '' && isPort(port);
  return isComplete ? { codeChallenge, state, port } : undefined;
}

/** Returns the address that sends the ticket, or an error, to the command-line tool. */
export const buildCliCallbackUrl = (
  ticket: string | null,
  error: string | null,
  { port, state }: CliLoginRequest,
): string | undefined => callbackUrl(port, { ticket, error, state });

/**
 * Returns the port in a WeChat state that a command-line tool has created, or an empty string for other states. Such a
 * state looks like "cli8080xa1b2c3".
 */
const portOf = (state: string): string => /^cli(\d+)x[\da-z]+$/i.exec(state)?.[1] ?? '';

export const isCliOAuthState = (state: string): boolean => portOf(state) !== '';

/** Returns the address that sends WeChat's response to the command-line tool that created the state. */
export const buildCliOAuthReturnUrl = (
  code: string | null,
  error: string | null,
  state: string,
): string | undefined => callbackUrl(portOf(state), { code, error, state });
