import { isRouteErrorResponse, useRouteError } from 'react-router';
import { RouteErrorPage } from '#ui/page/RouteErrorPage.tsx';
import { FailedPage } from './FailedPage.tsx';
import { HomeLink } from './HomeLink.tsx';

/** Shown if there is no page at the URL. */
export const MissingPage = () => (
  <RouteErrorPage missing>
    <HomeLink />
  </RouteErrorPage>
);

/** Shown in place of a page that the router could not open. */
export function RouteErrorElement() {
  const failure = useRouteError();
  const isMissing = isRouteErrorResponse(failure) && failure.status === 404;
  return isMissing ? <MissingPage /> : <FailedPage failure={failure} />;
}
