import { useParams } from 'react-router';
import MomentPage from './MomentPage.tsx';

/** A moment as a page of its own. */
export default function MomentRoute() {
  return <MomentPage momentId={Number(useParams().id)} variant="page" />;
}
