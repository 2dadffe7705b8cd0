import type { DemoSettings, PhoneButton } from './settings.ts';

// The page with the two phones.

const NEW_PHONE = '';

const find = <Found extends Element>(place: ParentNode, selector: string) => place.querySelector(selector) as Found;

function addPhone({ start, people, signIn }: DemoSettings, address: string, owner: string) {
  const { content } = find<HTMLTemplateElement>(document, 'template');
  const section = find<HTMLElement>(document.importNode(content, true), 'section');
  const select = find<HTMLSelectElement>(section, 'select');
  const note = find<HTMLElement>(section, 'small');
  const frame = find<HTMLIFrameElement>(section, 'iframe');
  const away = find<HTMLButtonElement>(section, '[data-press=away]');
  const press = (button: PhoneButton) => frame.contentWindow?.postMessage(button, address);

  const setAway = (isAway: boolean) => {
    if (isAway === section.classList.contains('away')) return;
    press(isAway ? 'putAway' : 'takeUp');
    section.classList.toggle('away', isAway);
    away.textContent = isAway ? 'Take up' : 'Put away';
    away.ariaPressed = String(isAway);
  };
  const give = (username: string) => {
    setAway(false);
    const person = people.find((each) => each.username === username);
    note.textContent = note.title = person?.note ?? signIn;
    frame.title = person ? `${person.workingName}’s phone` : 'A new phone';
    frame.src = `${address}/demo/new?${new URLSearchParams({ start, owner: username })}`;
  };

  for (const { username, workingName } of people) select.add(new Option(workingName, username));
  select.add(new Option('A new phone', NEW_PHONE));
  select.value = owner;
  select.onchange = () => give(select.value);
  away.onclick = () => setAway(!section.classList.contains('away'));
  find<HTMLButtonElement>(section, '[data-press=back]').onclick = () => press('back');
  find(document, 'main').append(section);
  give(owner);
  return { setAway };
}

/** Makes both phones as large as the window allows, with the lines above and below them. */
function fitPhones() {
  const width = Math.min(412, ((innerHeight - 146) * 412) / 866, (innerWidth - 112) / 2);
  // Whole pixels keep the edges sharp.
  document.documentElement.style.setProperty('--scale', String(Math.floor(Math.max(width, 160)) / 412));
}

async function open() {
  const settings = (await (await fetch('/settings.json')).json()) as DemoSettings;
  const [left, right] = settings.phones;
  const phones = [addPhone(settings, left, 'marisol'), addPhone(settings, right, 'noor')];
  find<HTMLButtonElement>(document, '#later').onclick = async () => {
    await fetch('/later', { method: 'POST' });
    // An open page counts by its own clock until it comes to the front again.
    for (const { setAway } of phones) {
      setAway(true);
      setAway(false);
    }
  };
}

fitPhones();
addEventListener('resize', fitPhones);
void open();
