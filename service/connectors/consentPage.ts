/** Where this service stands in for Feishu. */
export const consentAddress = '/consent/feishu';

/**
 * The user's decision arrives here in the query, whichever link they choose.
 */
const returnAddress = '/connectors/feishu/callback';

/** Asks for consent, as Feishu would, and leads back with the answer. */
export function consentPage(asked: URLSearchParams, code: string) {
  // Falls back to an empty string, since URLSearchParams would turn null into the word "null".
  const state = asked.get('state') ?? '';
  // The answer comes before the state: { error: 'access_denied' } with the state xyz gives
  // error=access_denied&amp;state=xyz. The separator is escaped because the result is placed in an
  // href attribute.
  const back = (answer: Record<string, string>) =>
    `${returnAddress}?${new URLSearchParams({ ...answer, state })}`.replaceAll('&', '&amp;');
  // Values from the request enter the page only through the two links, where they are already
  // encoded.
  return `<!doctype html>
<html lang="en">
  <meta charset="utf-8" />
  <meta name="viewport" content="width=device-width" />
  <title>Feishu (stand-in)</title>
  <style>
    :root { color-scheme: light dark; font: 16px/1.6 system-ui, sans-serif; }
    body { display: grid; place-content: center; min-height: 90vh; margin: 0 24px; }
    main { max-width: 26rem; }
    h1 { font-size: 1.4rem; line-height: 1.3; }
    nav { display: flex; gap: 12px; margin-top: 24px; }
    a { padding: 8px 18px; border: 1px solid; border-radius: 8px; color: inherit; text-decoration: none; }
    a:first-child { border-color: #2456d6; background: #2456d6; color: #fff; }
  </style>
  <main>
    <h1>May Vorlane act for you in Feishu?</h1>
    <p>This page stands in for Feishu on your machine. Vorlane would see your group chats, and could send messages, write documents and change your calendar.</p>
    <nav>
      <a href="${back({ code })}">Allow</a>
      <a href="${back({ error: 'access_denied' })}">Cancel</a>
    </nav>
  </main>
</html>
`;
}
