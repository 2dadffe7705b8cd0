/*
 * Holds the guide's wording in European Portuguese, addressed to the reader as "tu". It is plain
 * data with no logic of its own: the index of texts publishes it under `pt`, and the tour maker
 * takes the title and lead of a section to draw and speak one scene. The steps and notes do not
 * reach the tour. Position is what ties a section to its scene, since nothing here carries an id.
 */
import type { GuideText } from '../text.ts';

/**
 * The ten sections must stay in step with the ten entries of SCENES. The check-in section stands
 * at index 3, so it is drawn with the sign '60', lights the fourth dot and starts 18 seconds into
 * the film; moving it would put its words under another sign. A lead is also read aloud and has to
 * fit one six-second scene, even after the speaker has been sped up, or the tour stops with an
 * error. Steps have no such limit. A section without a note leaves the key out, as the one about
 * the circle does.
 */
export const pt: GuideText = {
  title: 'Como usar a Kestrava',
  contents: 'Índice',
  sections: [
    {
      title: 'Os primeiros minutos',
      lead: 'Olá, esta é a Kestrava. Uma só conta, e tudo o que precisas para trabalhar com mais segurança.',
      steps: [
        'Entra com o teu email e a tua palavra-passe.',
        'Define um PIN, ou usa a impressão digital ou o rosto. A app pede-os quando voltas depois de algum tempo.',
        'Na primeira página, toca num ícone para abrir uma app. Por baixo dos ícones vês se há um alarme ou um check-in a decorrer.',
      ],
      note: 'As capturas de ecrã estão desativadas em quase todas as páginas, para que nada teu acabe num álbum por engano.',
    },
    {
      title: 'O alarme',
      lead: 'Estás em perigo? Mantém premida a barra no fundo do ecrã. O teu círculo é avisado logo.',
      steps: [
        'Põe um dedo na barra no fundo da app e não o levantes até o alarme ser enviado.',
        'A página seguinte mostra quem foi avisado e quem já respondeu.',
        'Quando estiveres em segurança, mantém premido o botão dessa página para terminar o alarme.',
      ],
      note: 'A Kestrava não chama a polícia por ti. Se precisares dela, liga para o número de emergência.',
    },
    {
      title: 'O teu círculo',
      lead: 'Escolhe três colegas de confiança. Mais ninguém vê o teu alarme.',
      steps: [
        'Abre "O teu círculo" e envia um convite pelo nome de utilizador.',
        'Cada pessoa tem de aceitar antes de um alarme lhe poder chegar.',
        'Vê uma vez "Como funciona". Depois disso já podes usar os check-ins.',
      ],
    },
    {
      title: 'Check-in de segurança',
      lead: 'Vais a um encontro? Começa um check-in. Se o tempo acabar, o teu círculo é avisado.',
      steps: [
        'Diz com quem vais estar, onde e durante quanto tempo.',
        'Mantém o botão premido para começar.',
        'Precisas de mais tempo? Acrescenta-o. Já acabou? Mantém premido o botão que diz que estás bem.',
      ],
      note: 'Recebes um aviso antes de o tempo acabar.',
    },
    {
      title: 'Verificar um número',
      lead: 'Antes de dizeres que sim, procura o número no Caveo. Talvez alguém já conheça este cliente.',
      steps: [
        'Abre o Caveo e escreve um número de telefone, um nome de utilizador ou um email.',
        'Lê o que outras pessoas contaram e decide por ti.',
        'O Caveo também pode verificar os números que te ligaram ou escreveram há pouco. São verificados, não recolhidos.',
      ],
      note: 'Se não houver avisos, só quer dizer que ainda ninguém escreveu nada.',
    },
    {
      title: 'Red flags e green flags',
      lead: 'Um cliente correu mal, ou correu bem? Deixa uma flag, e a próxima pessoa já sabe.',
      steps: [
        'Escolhe red flag ou green flag no fundo do Caveo.',
        'Conta o que aconteceu, com as tuas palavras. Junta uma foto, se ajudar.',
        'Mais tarde podes acrescentar algo aos teus avisos, ou pedir que um seja retirado.',
      ],
      note: 'Os outros membros nunca veem quem escreveu um aviso.',
    },
    {
      title: 'Mensagens',
      lead: 'Escreve e liga em privado. Só as duas pessoas podem ler, nem nós conseguimos.',
      steps: [
        'Toca em Mensagens na barra e, da primeira vez, escolhe um nome.',
        'Procura alguém pelo nome, ou mostra-lhe o teu código.',
        'Em cada conversa podes fazer desaparecer as mensagens ao fim de algum tempo.',
      ],
    },
    {
      title: 'Shout e Ovelo',
      lead: 'Pede um quarto, encontra companhia para um duo, ou conta uma história sem ninguém saber que é tua.',
      steps: [
        'O Shout é um quadro de recados curtos. As respostas abrem uma conversa privada.',
        'O Ovelo é para histórias. A nossa equipa lê cada uma antes de ser publicada.',
        'Há algo errado numa publicação? Denuncia-a no menu dela.',
      ],
    },
    {
      title: 'O teu anúncio',
      lead: 'Põe o teu anúncio no Escorts. És tu que decides quem te escreve, e quando tens tempo.',
      steps: [
        'Abre o Escorts e segue os passos: nome, zona, oferta, fotos, preços, contacto.',
        'Envia-o para aprovação. Avisamos-te quando estiver publicado.',
        'Mostra que estás disponível quando tiveres tempo, ou põe o anúncio em pausa quando não tiveres.',
      ],
    },
    {
      title: 'Dar Ozor e a tua conta',
      lead: 'Lê o manual, mesmo sem rede. Idioma, palavra-passe e dispositivos estão em Conta. Cuida de ti!',
      steps: [
        'O Dar Ozor guarda os documentos no teu telemóvel. O cartão de crise está no fundo da primeira página.',
        'Em Conta mudas o nome, a foto, o idioma e a palavra-passe.',
        'Perdeste o telemóvel? Termina a sessão dele em Segurança, a partir de qualquer outro.',
      ],
      note: 'Tens perguntas? Escreve ao apoio em "Informação legal e apoio".',
    },
  ],
};
