import { useParams } from 'react-router';
import MomentPage from './MomentPage.tsx';

/** A moment as a page of its own. */
export default function MomentRoute() {
  // What is no number never equals itself, and would be another moment each time that it is drawn.
  return <MomentPage momentId={Number(useParams().id) || 0} variant="page" />;
}
