/** A command-line tool of this device asks to be signed in. */
export interface CliLoginRequest {
  /** Proves later that the tool which redeems the ticket is the one that asked. */
  codeChallenge: string;
  state: string;
  /** The port on which the tool waits for the answer. */
  port: string;
}

const isPort = (port: string): boolean => /^[1-9]\d{0,4}$/.test(port) && Number(port) < 65_536;

/** Made from a port only, so that the answer never leaves this device. */
function callbackUrl(port: string, answer: Record<string, string | null>): string | undefined {
  if (!isPort(port)) return undefined;
  const url = new URL(`http://127.0.0.1:${port}/callback`);
  for (const [name, value] of Object.entries(answer)) if (value) url.searchParams.set(name, value);
  return url.href;
}

/** Nothing for a query that is not a complete request. */
export function parseCliLoginRequest(query: URLSearchParams): CliLoginRequest | undefined {
  const codeChallenge = query.get('code_challenge') ?? '';
  const state = query.get('state') ?? '';
  const port = query.get('port') ?? '';
  const isComplete = /^[\w-]{43}$/.test(codeChallenge) && state !== '' && isPort(port);
  return isComplete ? { codeChallenge, state, port } : undefined;
}

/** Where the tool waits for its ticket, or for the reason why it gets none. */
export const buildCliCallbackUrl = (
  ticket: string | null,
  error: string | null,
  { port, state }: CliLoginRequest,
): string | undefined => callbackUrl(port, { ticket, error, state });

/** A tool that signs in through WeChat itself names its port in the state: "cli", the port, "x", random characters. */
const portOf = (state: string): string => /^cli(\d+)x[\da-z]+$/i.exec(state)?.[1] ?? '';

export const isCliOAuthState = (state: string): boolean => portOf(state) !== '';

/** Where that tool waits for WeChat's answer. */
export const buildCliOAuthReturnUrl = (
  code: string | null,
  error: string | null,
  state: string,
): string | undefined => callbackUrl(portOf(state), { code, error, state });
