import { useParams } from 'react-router';
import MomentPage from './MomentPage.tsx';

/** Shows the moment whose id is in the URL. */
export default function MomentRoute() {
  // Replace an invalid id by 0, because comparisons of ids would fail with `NaN`, which isn't equal to itself.
  return <MomentPage momentId={Number(useParams().id) || 0} variant="page" />;
}
