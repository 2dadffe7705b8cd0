/**
 * To be included in each page of the stand-in's web sites. The app shows them in a frame, which cannot see whether its
 * page has loaded and whether there is a way back: the page says both, and goes back when it is asked to.
 */
export const framedPageScript = `<script>
parent.postMessage({ canGoBack: Boolean(window.navigation?.canGoBack) }, '*');
addEventListener('message', ({ source, data }) => { if (source === parent && data === 'back') history.back(); });
// A phone opens links that ask for a new window in the same view.
addEventListener('click', ({ target }) => target.closest?.('a')?.removeAttribute('target'), true);
</script>`;

export const escapeHtml = (text: string) => text.replace(/[&<>"']/g, (sign) => `&#${sign.charCodeAt(0)};`);
