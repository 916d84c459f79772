import type { OfferLogin } from './offerLogin.types';

/** Not every browser has a call for it, but each notices a form that is sent with a name and a password. */
export const offerLogin: OfferLogin = (username, password) => {
  const form = document.createElement('form');
  form.innerHTML = '<input autocomplete="username"><input type="password" autocomplete="new-password">';
  const [name, secret] = form.querySelectorAll('input');
  name!.value = username;
  secret!.value = password;
  form.hidden = true;
  form.addEventListener('submit', (event) => event.preventDefault());
  document.body.append(form);
  form.requestSubmit();
  form.remove();
};
