import { useParams } from 'react-router';
import MomentPage from './MomentPage.tsx';

/** Shows the moment whose id is in the URL. */
export default function MomentRoute() {
  // Use 0 for an invalid id, because `NaN` isn't equal to itself.
  return <MomentPage momentId={Number(useParams().id) || 0} variant="page" />;
}
