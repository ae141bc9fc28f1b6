import { singleFlight } from '#base/singleFlight.ts';
import { accountApi } from '#features/account/api.ts';
import {
  buildCliCallbackUrl,
  type CliLoginRequest,
} from '#features/account/externalSignIn/cliSignIn.ts';

/**
 * Requests a ticket for the command-line tool, and opens the address at which the tool waits for the ticket. Returns
 * that address.
 */
export const sendTicketToTerminal = singleFlight(
  async (request: CliLoginRequest): Promise<string> => {
    const { ticket } = await accountApi.createCliLoginTicket(request.codeChallenge);
    const address = buildCliCallbackUrl(ticket, null, request);
    if (!address) throw new Error('Invalid CLI callback URL');
    location.replace(address);
    return address;
  },
  ({ codeChallenge }) => codeChallenge,
);
