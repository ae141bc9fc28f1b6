import '#base/unbuilt.ts';
import { Navigate, useParams } from 'react-router';
import { appRoutes } from '#routing/paths.ts';
import { NotBuiltPage } from '#ui/page/NotBuiltPage.tsx';

export default function ConferenceDetailPage() {
  const { slug = '' } = useParams();
  // A number in the place of a conference's name is the id of a moment.
  if (/^\d+$/.test(slug)) return <Navigate to={appRoutes.moment(slug)} replace />;
  return <NotBuiltPage />;
}
