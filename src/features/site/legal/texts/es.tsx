/*
 * Holds the Spanish privacy policy and terms in the shape that `LegalDocuments` demands: both
 * documents, each with a title, a summary and a list of sections. Short paragraphs and lists are
 * plain JSX, while the kinds of stored data go through `Explained`, which turns pairs of term and
 * explanation into table rows. `ContactLink` fills in the address, and `appRoutes` supplies the
 * targets of the links, so a translation contains only words and no addresses or paths. The type
 * checks the shape but not the meaning, so a change of content in one language has to be carried
 * over by hand.
 */
import { Link } from 'react-router';
import { appRoutes } from '#routing/paths.ts';
import { PublicLink } from '#ui/page/PublicLink.tsx';
import { ContactLink } from '../ContactLink.tsx';
import { Explained } from '../Explained.tsx';
import type { LegalDocuments } from '../legalDocument.ts';

/**
 * The `id` values stay in English because they are anchors in the URL: '#how-long' has to lead to
 * “Cuánto tiempo lo guardamos” just as it leads to the English section. Sections follow the same
 * order as in the English text, six for privacy and eight for the terms. The reader is addressed
 * as “tú” throughout, so new sentences need the same form. Where a line ends just before a link,
 * as in “La” before “política de privacidad”, `{' '}` keeps the space that JSX would drop. Where
 * text and tag share a line, as in “escribe a”, an ordinary space is enough.
 */
export const es: LegalDocuments = {
  privacy: {
    title: 'Política de privacidad',
    summary: 'Qué guarda Vorlane sobre ti, para qué y cómo puedes borrarlo.',
    sections: [
      {
        id: 'what-we-keep',
        title: 'Qué guardamos',
        content: (
          <Explained
            rows={[
              [
                'Tu cuenta',
                'Tu nombre y tu foto, y lo que usas para entrar: un correo, un teléfono, WeChat o Apple.',
              ],
              [
                'Tus conversaciones',
                'Las grabaciones, sus transcripciones y resúmenes, y los archivos y notas que añades.',
              ],
              [
                'Huellas de voz',
                'Muestras breves de una voz, con las que Vorlane distingue quién habla: la tuya si creas una, y las de las personas a las que pones nombre en «¿Quién ha hablado?», salvo que desmarques la casilla.',
              ],
              [
                'Tu perfil',
                'Lo que cuentas sobre tu trabajo y tus intereses, y lo que Vorlane reúne sobre ellos a partir de tus conversaciones.',
              ],
              [
                'Uso y dispositivo',
                'Qué funciones se usan y lo rápido que responden, los errores, la versión de Vorlane y el tipo de dispositivo. Si no se puede guardar una corrección de la transcripción, también sus palabras.',
              ],
            ]}
          />
        ),
      },
      {
        id: 'what-for',
        title: 'Para qué lo usamos',
        content: (
          <>
            <p>
              Para grabar, transcribir y resumir tus conversaciones, responder a tus preguntas sobre
              ellas, proteger tu cuenta y encontrar y corregir fallos.
            </p>
            <p>No mostramos publicidad ni vendemos datos.</p>
          </>
        ),
      },
      {
        id: 'who-sees-it',
        title: 'Quién lo ve',
        content: (
          <ul>
            <li>Tú.</li>
            <li>
              Las personas a las que das acceso mediante un enlace compartido, un proyecto o una
              reunión. Quien tenga un enlace compartido puede abrir su contenido hasta que lo
              retires.
            </li>
            <li>Los servicios que conectas a Vorlane. Reciben lo que les envías.</li>
            <li>
              Los administradores de Vorlane autorizados a abrir cuentas. Ven lo mismo que tú.
            </li>
            <li>
              Quienes se ocupan de la parte técnica por encargo nuestro. Solo pueden usar tus datos
              para eso.
            </li>
          </ul>
        ),
      },
      {
        id: 'on-your-device',
        title: 'En tu dispositivo',
        content: (
          <p>
            El navegador o la aplicación recuerda que has iniciado sesión y cómo has configurado
            Vorlane. También conserva las grabaciones hasta que se suben, y lo que has escrito sin
            enviarlo hasta que cierras sesión o pasas un mes sin entrar. Si borras los datos antes,
            se pierden. La aplicación de escritorio guarda las grabaciones en una carpeta, también
            después de subirlas y de cerrar sesión.
          </p>
        ),
      },
      {
        id: 'how-long',
        title: 'Cuánto tiempo lo guardamos',
        content: (
          <p>
            Hasta que lo borres, o hasta que elimines tu cuenta. Con la cuenta se borra todo lo que
            contiene. Se conserva lo que has escrito para toda tu organización, y también tus
            archivos en proyectos de otras personas.
          </p>
        ),
      },
      {
        id: 'your-choices',
        title: 'Qué puedes hacer',
        content: (
          <p>
            Puedes ver, corregir y borrar tus datos en Vorlane; la cuenta se gestiona en los{' '}
            <Link to={appRoutes.settingsAccount}>ajustes</Link>. Si quieres una copia de tus datos,
            o algo que no puedas hacer allí, escribe a <ContactLink />.
          </p>
        ),
      },
    ],
  },
  terms: {
    title: 'Términos del servicio',
    summary: 'Las reglas para usar Vorlane. Al usarlo, las aceptas.',
    sections: [
      {
        id: 'the-service',
        title: 'Qué hace Vorlane',
        content: (
          <p>
            Vorlane graba conversaciones, las pone por escrito y las resume. Las transcripciones,
            los resúmenes y las respuestas los hace una máquina y pueden contener errores. Comprueba
            lo importante antes de darlo por bueno.
          </p>
        ),
      },
      {
        id: 'your-account',
        title: 'Tu cuenta',
        content: (
          <ul>
            <li>No compartas tu contraseña ni tus códigos de acceso.</li>
            <li>Si alguien entra en tu cuenta, cambia la contraseña y avísanos.</li>
            <li>
              Puedes eliminar tu cuenta cuando quieras en los{' '}
              <Link to={appRoutes.settingsAccount}>ajustes</Link>.
            </li>
          </ul>
        ),
      },
      {
        id: 'your-content',
        title: 'Tu contenido',
        content: (
          <p>
            Lo que grabas y escribes sigue siendo tuyo. Nos permites guardarlo y procesarlo en la
            medida en que el servicio lo necesita. La{' '}
            <PublicLink to={appRoutes.privacy}>política de privacidad</PublicLink> explica cómo.
          </p>
        ),
      },
      {
        id: 'recording-others',
        title: 'Grabar a otras personas',
        content: (
          <p>
            Pide permiso a todos antes de grabar. En muchos lugares, grabar sin consentimiento es
            ilegal, y el responsable es quien graba.
          </p>
        ),
      },
      {
        id: 'fair-use',
        title: 'Lo que no está permitido',
        content: (
          <ul>
            <li>Infringir la ley o los derechos de otras personas con Vorlane.</li>
            <li>Entrar en cuentas o datos que no son tuyos.</li>
            <li>Perturbar el servicio o saltarse sus límites.</li>
          </ul>
        ),
      },
      {
        id: 'availability',
        title: 'Cambios e interrupciones',
        content: (
          <p>
            Vorlane sigue cambiando, y puede haber funciones que aparezcan o desaparezcan. Hacemos
            lo posible por mantenerlo en marcha, pero no podemos prometer que nunca falle. Guarda
            una copia de lo que no puedas perder.
          </p>
        ),
      },
      {
        id: 'ending',
        title: 'Cuándo termina',
        content: (
          <p>
            Puedes dejarlo cuando quieras. Si alguien incumple gravemente estas reglas, podemos
            cerrar su cuenta, y le explicamos por qué.
          </p>
        ),
      },
      {
        id: 'these-terms',
        title: 'Sobre estos términos',
        content: (
          <p>
            Cuando cambien, la nueva versión aparecerá aquí con su fecha. Nada de lo que dicen
            limita los derechos que te da la ley. ¿Preguntas? Escribe a <ContactLink />.
          </p>
        ),
      },
    ],
  },
};
