export { default } from '../../shell/em-construcao/em-construcao.routes';
