import { useIsMiniProgram } from '#hosts/miniProgram.ts';
import { DownloadList } from './download/DownloadList.tsx';
import { MiniProgramDownloadScreen } from './download/MiniProgramDownloadScreen.tsx';

export default function DownloadPage() {
  return useIsMiniProgram() ? <MiniProgramDownloadScreen /> : <DownloadList />;
}
