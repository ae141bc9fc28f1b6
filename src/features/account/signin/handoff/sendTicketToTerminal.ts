import { accountApi } from '#features/account/api.ts';
import { singleFlight } from '#base/singleFlight.ts';
import {
  buildCliCallbackUrl,
  type CliLoginRequest,
} from '#features/account/externalSignIn/cliSignIn.ts';

/** Gets a ticket for the tool that asked, and leads to where the tool waits for it. Returns that address. */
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
