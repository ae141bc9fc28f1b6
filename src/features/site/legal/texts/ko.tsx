/*
 * Supplies the Korean wording of the two legal documents, the privacy policy and the terms of
 * service, as one constant of type LegalDocuments. Each document has a title, a one-line summary
 * and a list of sections, and each section joins a fixed English id to a Korean heading and a
 * piece of JSX. There is no logic or state here, so whatever displays the documents decides the
 * layout around them. Routes come from appRoutes and the contact address from ContactLink, so
 * neither is spelled out in the prose. The terms lead back to the privacy policy through a link in
 * the section on the user's content.
 */
import { Link } from 'react-router';
import { appRoutes } from '#routing/paths.ts';
import { PublicLink } from '#ui/page/PublicLink.tsx';
import { ContactLink } from '../ContactLink.tsx';
import { Explained } from '../Explained.tsx';
import type { LegalDocuments } from '../legalDocument.ts';

/**
 * The section ids are the same, and in the same order, as in the Chinese texts, so a section
 * added, removed or renamed here needs the same change there. Several sentences describe how the
 * program behaves, such as unsent text being kept until sign-out or a month without use; a change
 * to that behaviour must reach each language. JSX turns a line break inside text into one space,
 * so lines here break between words. Beside a tag the break vanishes, which is why {' '} stands
 * before some links, while a particle such as 에서 follows the closing tag directly.
 */
export const ko: LegalDocuments = {
  privacy: {
    title: '개인정보 처리방침',
    summary: 'Vorlane이 무엇을 보관하고, 어디에 쓰며, 어떻게 지울 수 있는지 알려 드립니다.',
    sections: [
      {
        id: 'what-we-keep',
        title: '보관하는 정보',
        content: (
          <Explained
            rows={[
              [
                '계정',
                '이름과 사진, 그리고 로그인에 쓰는 이메일, 휴대폰 번호, WeChat 또는 Apple 계정.',
              ],
              ['대화', '녹음과 받아쓴 글, 요약, 직접 추가한 파일과 메모.'],
              [
                '음성 지문',
                '누가 말하는지 구별하기 위한 짧은 음성입니다. 직접 만든 것과 ‘누가 말했나요?’에서 이름을 붙인 사람의 것을 보관하며, 거기서 선택을 해제하면 보관하지 않습니다.',
              ],
              ['프로필', '일과 관심사에 대해 직접 적은 내용과, Vorlane이 대화에서 정리한 내용.'],
              [
                '이용 기록과 기기',
                '사용한 기능, 응답 속도, 오류, Vorlane 버전과 기기 종류. 녹취록 수정을 저장하지 못하면 그 내용도 포함됩니다.',
              ],
            ]}
          />
        ),
      },
      {
        id: 'what-for',
        title: '쓰는 곳',
        content: (
          <>
            <p>
              대화를 녹음하고 받아쓰고 요약하며, 대화에 관한 질문에 답하고, 계정을 보호하고, 문제를
              찾아 고치는 데 씁니다.
            </p>
            <p>광고를 보여 주지 않으며 데이터를 팔지 않습니다.</p>
          </>
        ),
      },
      {
        id: 'who-sees-it',
        title: '볼 수 있는 사람',
        content: (
          <ul>
            <li>본인.</li>
            <li>
              공유 링크, 프로젝트, 회의를 통해 본인이 허락한 사람. 공유를 취소하기 전까지는 링크를
              가진 누구나 내용을 열 수 있습니다.
            </li>
            <li>본인이 Vorlane에 연결한 서비스. 그곳으로 보낸 내용을 받습니다.</li>
            <li>계정을 열 권한이 있는 Vorlane 관리자. 본인이 보는 내용을 함께 볼 수 있습니다.</li>
            <li>기술 운영을 돕는 업체. 그 일에만 데이터를 쓸 수 있습니다.</li>
          </ul>
        ),
      },
      {
        id: 'on-your-device',
        title: '기기에 남는 정보',
        content: (
          <p>
            브라우저나 앱은 로그인 상태와 설정을 기억합니다. 녹음은 업로드가 끝날 때까지, 쓰고
            보내지 않은 글은 로그아웃하거나 한 달 동안 쓰지 않을 때까지 보관합니다. 그 전에 데이터를
            지우면 모두 사라집니다. 데스크톱 앱은 업로드하거나 로그아웃한 뒤에도 녹음을 폴더에 남겨
            둡니다.
          </p>
        ),
      },
      {
        id: 'how-long',
        title: '보관 기간',
        content: (
          <p>
            내용이나 계정을 삭제할 때까지 보관합니다. 계정을 삭제하면 그 안의 모든 내용도
            삭제됩니다. 조직 전체를 위해 쓴 내용과 다른 사람의 프로젝트에 있는 본인의 파일은
            남습니다.
          </p>
        ),
      },
      {
        id: 'your-choices',
        title: '할 수 있는 일',
        content: (
          <p>
            Vorlane에서 자신의 데이터를 보고, 고치고, 지울 수 있습니다. 계정은{' '}
            <Link to={appRoutes.settingsAccount}>설정</Link>에서 관리합니다. 데이터 사본이
            필요하거나 여기서 할 수 없는 일이 있으면 <ContactLink />로 이메일을 보내 주세요.
          </p>
        ),
      },
    ],
  },
  terms: {
    title: '서비스 약관',
    summary: 'Vorlane을 이용할 때의 규칙입니다. 이용을 시작하면 동의한 것으로 봅니다.',
    sections: [
      {
        id: 'the-service',
        title: 'Vorlane이 하는 일',
        content: (
          <p>
            Vorlane은 대화를 녹음하고, 글로 받아쓰고, 요약합니다. 받아쓴 글과 요약, 답변은 기계가
            만들기 때문에 틀릴 수 있습니다. 중요한 내용은 꼭 확인한 뒤에 활용해 주세요.
          </p>
        ),
      },
      {
        id: 'your-account',
        title: '계정',
        content: (
          <ul>
            <li>비밀번호와 로그인 코드를 다른 사람에게 알려 주지 마세요.</li>
            <li>다른 사람이 계정에 들어왔다면 비밀번호를 바꾸고 저희에게 알려 주세요.</li>
            <li>
              계정은 언제든지 <Link to={appRoutes.settingsAccount}>설정</Link>에서 삭제할 수
              있습니다.
            </li>
          </ul>
        ),
      },
      {
        id: 'your-content',
        title: '내 콘텐츠',
        content: (
          <p>
            녹음하고 쓴 것은 계속 본인의 것입니다. 서비스에 필요한 범위에서 저희가 저장하고
            처리하도록 허락하게 됩니다. 자세한 내용은{' '}
            <PublicLink to={appRoutes.privacy}>개인정보 처리방침</PublicLink>에 있습니다.
          </p>
        ),
      },
      {
        id: 'recording-others',
        title: '다른 사람을 녹음할 때',
        content: (
          <p>
            녹음하기 전에 모두의 동의를 받으세요. 동의 없는 녹음은 여러 곳에서 불법이며, 책임은
            녹음한 사람에게 있습니다.
          </p>
        ),
      },
      {
        id: 'fair-use',
        title: '하지 말아야 할 일',
        content: (
          <ul>
            <li>Vorlane으로 법을 어기거나 다른 사람의 권리를 침해하는 일.</li>
            <li>자기 것이 아닌 계정이나 데이터에 들어가는 일.</li>
            <li>서비스를 방해하거나 제한을 우회하는 일.</li>
          </ul>
        ),
      },
      {
        id: 'availability',
        title: '변경과 중단',
        content: (
          <p>
            Vorlane은 계속 바뀌며, 기능이 생기거나 없어질 수 있습니다. 멈추지 않도록 최선을 다하지만
            절대 멈추지 않는다고 약속할 수는 없습니다. 잃어버리면 안 되는 것은 따로 보관해 주세요.
          </p>
        ),
      },
      {
        id: 'ending',
        title: '이용 종료',
        content: (
          <p>
            언제든지 그만둘 수 있습니다. 이 규칙을 심각하게 어기면 이유를 알리고 계정을 닫을 수
            있습니다.
          </p>
        ),
      },
      {
        id: 'these-terms',
        title: '이 약관에 대하여',
        content: (
          <p>
            약관이 바뀌면 새 내용을 날짜와 함께 여기에 올립니다. 이 약관은 법이 보장하는 권리를
            줄이지 않습니다. 궁금한 점은 <ContactLink />로 문의해 주세요.
          </p>
        ),
      },
    ],
  },
};
