import { Navigate } from 'react-router';
import { isNativeShell } from '#hosts/facts.ts';
import { useIsMiniProgram } from '#hosts/miniProgram.ts';
import { appRoutes } from '#routing/paths.ts';
import { DownloadList } from './download/DownloadList.tsx';
import { MiniProgramDownloadScreen } from './download/MiniProgramDownloadScreen.tsx';

export default function DownloadPage() {
  const inMiniProgram = useIsMiniProgram();
  if (isNativeShell()) return <Navigate to={appRoutes.home} replace />;
  return inMiniProgram ? <MiniProgramDownloadScreen /> : <DownloadList />;
}
