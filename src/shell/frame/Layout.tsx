import '#unbuilt.ts';
import { Outlet } from 'react-router';

/** The frame around the pages of a signed-in user. */
export default function Layout() {
  return <Outlet />;
}
